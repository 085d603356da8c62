// Tells a new anchor how to begin.
import { useEffect } from 'react';
import { Constant } from '../../constant/constant';
import { HotEventBusUtils } from '../../eventbus/event_bus_util';
import { OnRefreshLoginStatusEvent } from '../../eventbus/events';
import { clipboard } from '../../platform/clipboard';
import { ownPicture } from '../../utils/pictures';
import { ToastUtil } from '../../utils/toast_util';
import { TitleBar } from '../../widget/bars/title_bar';

const STEPS = ['STEP1', 'STEP2', 'STEP3'];

export function ApplySuccessPage() {
  // The user's record says from now on that this is an anchor.
  useEffect(() => HotEventBusUtils.fire(new OnRefreshLoginStatusEvent(true, false)), []);
  const anchorCentre = new URL('/anchor/center', new URL(Constant.webUrl, location.href)).href;
  const copy = async () =>
    ToastUtil.show((await clipboard.write(anchorCentre)) ? '复制成功' : '复制失败，请长按选择');
  return (
    <div className="flex h-full flex-col bg-white">
      <TitleBar title="我要开播" />
      <div className="no-scrollbar min-h-0 grow overflow-y-auto border-t-10 border-paper pb-safe">
        <div className="flex flex-col items-center pt-24">
          <img src={ownPicture('personal_center/blank')} alt="" className="size-130" />
          <p className="mt-8 flex items-center gap-6 text-18 font-semibold text-gold">
            <img src={ownPicture('personal_center/status_completed')} alt="" className="size-21" />
            您已通过审核
          </p>
          <p className="mt-6 text-12 text-mist">登录PC端网页开启直播之旅</p>
        </div>
        <h2 className="mx-16 mt-24 mb-12 text-18 font-semibold">如何开启直播？</h2>
        {STEPS.map((step, index) => (
          <div key={step} className="relative">
            <img src={ownPicture(`personal_center/${step}`)} alt="" className="w-full" />
            {index === 0 && (
              <button
                className="pressable absolute bottom-[0.3rem] left-[0.6rem] line-clamp-2 max-w-[4.2rem] text-left text-[0.24rem] break-all text-gold"
                onClick={() => void copy()}
              >
                {anchorCentre}
              </button>
            )}
          </div>
        ))}
      </div>
    </div>
  );
}
