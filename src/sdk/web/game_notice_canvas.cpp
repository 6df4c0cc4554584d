/*
 * Fetches the list of notice pictures and shows them in a scrolling column. Load stores the list
 * in the static `notice`, which the canvases share, so Setup asks the service only while that is
 * empty. Setup then downloads the pictures one after another; AddPicture fits each to the column's
 * width, and UpdateHeight resizes the view after it. Spinner, a separate component, turns its
 * object on each frame.
 */
#include "sdk/web/game_notice_canvas.h"

#include "engine/graphics/texture.h"
#include "engine/host/device.h"
#include "engine/interface/column_layout.h"
#include "engine/interface/image.h"
#include "sdk/dev_log.h"
#include "sdk/http.h"
#include "sdk/services.h"
#include "sdk/texts.h"
#include "sdk/web/api_response.h"

using namespace Cloudmere;

namespace {

using GameNoticeResponse = LoadResponse<GameNoticeCanvas::GameNotice>;

void Fail(std::string_view why) { DevLog::Warn("[GameNoticeCanvas] Failed to load game notice: ", why); }

// Reports no result to its caller: a failure is logged and leaves `notice` as it was, so Setup
// looks at `notice` after the wait.
Routine Fetch() {
  DevLog::Log("[GameNoticeCanvas] Load");
  const std::string host = Services::Current().gameServiceHost;
  if (host.empty()) co_return Fail("no address is set");
  const std::string appId = co_await GameNoticeCanvas::GetAppId();
  const std::string version = co_await GameNoticeCanvas::GetAppVersion();
  const std::string url = Concat("https://", host, "/game/notice/api/latest?appId=", PercentEncoded(appId),
                                 "&version=", PercentEncoded(version));
  DevLog::Log("[GameNoticeCanvas] URL: ", url);

  const auto response = co_await Http::GetAsync<GameNoticeResponse>(url, {}, /*gzip=*/true);
  const std::optional<GameNoticeResponse>& reply = response.data;
  if (reply && reply->errCode != 0) co_return Fail(Concat(reply->errCode, " - ", reply->errMsg.value_or("")));
  if (response.Failure() || !reply) co_return Fail(response.Failure().value_or("the reply is empty"));
  // A successful reply may lack data. Then `notice` is empty, Setup shows noNotice, and the next
  // canvas asks again.
  GameNoticeCanvas::notice = reply->data;
}

}  // namespace

Task<> GameNoticeCanvas::Load() { return RoutineRunner::StartAsync(Fetch()); }
Task<std::string> GameNoticeCanvas::GetAppId() {
  return Task<std::string>::Done(engine::Device::Info().packageId);
}
Task<std::string> GameNoticeCanvas::GetAppVersion() {
  return Task<std::string>::Done(engine::Device::Info().appVersion);
}

Routine GameNoticeCanvas::Setup() {
  // The star reaches the optional inside PerRun, so this asks whether a notice has been loaded.
  if (!*notice) co_await Load();
  spinner->SetActive(false);
  noNotice->SetActive(!*notice);
  if (!*notice) co_return;

  while (content->Object()->ChildCount() > 0) DestroyNow(content->Object()->Children().back());
  UpdateHeight();
  // A copy, because another Load may replace the notice while this loop waits for a picture.
  const std::vector<std::string> images = (*notice)->images;
  for (const std::string& url : images) {
    // A bad address or a failed download ends the loop. The pictures added so far stay, and later
    // ones aren't tried.
    if (!engine::Url::IsValid(url)) co_return Fail("a picture has no http or https address");
    const auto picture = co_await Http::GetTexture2DAsync(url, {});
    if (!picture.data) co_return;
    AddPicture(*picture.data);
    UpdateHeight();
  }
}

void GameNoticeCanvas::AddPicture(std::shared_ptr<engine::Texture> texture) {
  const float width = content->Size().x;
  SceneObject* picture =
      SceneObject::Create(Concat("notice-", content->Object()->ChildCount()), content->Object());
  picture->SetLayer(Object()->Layer());
  // Keeps the picture's proportions: at a width of 600, a 300 by 150 texture becomes 600 by 300.
  // As width is a float, no integer division cuts the result.
  picture->Add<engine::Rectangle>()->SetSize({width, width * texture->Height() / texture->Width()});
  picture->Add<engine::Image>()->SetSprite(engine::Sprite::Create(std::move(texture), Vec2(0.5f)));
}

// With offsets of 20 and -30, pad is 50. At the default limits, a column of 100 gives a content
// height of 350 and a scroll view of 400; a column of 2000 gives 2000 and 1200, so the rest is
// reached by scrolling. std::clamp requires that minHeight doesn't exceed maxHeight.
void GameNoticeCanvas::UpdateHeight() {
  engine::ColumnLayout* column = content->Need<engine::ColumnLayout>();
  const float pad = viewPort->OffsetMin().y - viewPort->OffsetMax().y;
  const float height = std::max(column->Height(), minHeight - pad);
  content->SetSize({content->Size().x, height});
  scrollView->SetSize({scrollView->Size().x, std::clamp(pad + height, minHeight, maxHeight)});
  column->Arrange();
}

void GameNoticeCanvas::GameNotice::Describe(Type<GameNotice>& type) { type.Fields<&GameNotice::images>(); }

void GameNoticeCanvas::Describe(Type<GameNoticeCanvas>& type) {
  type.Fields<&GameNoticeCanvas::minHeight, &GameNoticeCanvas::maxHeight, &GameNoticeCanvas::scrollView,
              &GameNoticeCanvas::viewPort, &GameNoticeCanvas::content, &GameNoticeCanvas::spinner,
              &GameNoticeCanvas::noNotice>();
  type.Calls<&GameNoticeCanvas::Close>();
}
DESCRIBED(GameNoticeCanvas);

void Spinner::OnFrame() {
  // At 360 degrees per second, a frame of 0.02 seconds turns it by 7.2 degrees. The remainder
  // keeps the angle small, as a float that kept growing would lose precision.
  eulerAngles.z = std::fmod(eulerAngles.z - speed * Time::FrameSeconds(), 360.0f);
  Object()->SetLocalEuler(eulerAngles);
}

void Spinner::Describe(Type<Spinner>& type) { type.Fields<&Spinner::speed>(); }
DESCRIBED(Spinner);
