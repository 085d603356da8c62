// What an anchor sets up before going on the air.
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect } from 'react';
import { hideKeyboardOnEnter, leaveFieldsWithKeyboard } from '../../platform/keyboard';
import type { Source } from '../../platform/picture_picker';
import { usePage } from '../../routers/page_context';
import { CustomRoute, pageStack, showLightSheet, showSheet } from '../../routers/page_stack';
import { AgreementPage, PictureCropPage } from '../../routers/pages';
import { ownPicture } from '../../utils/pictures';
import { BigButton } from '../../widget/buttons/big_button';
import { IconButton } from '../../widget/buttons/icon_button';
import { ListDialogWidget } from '../../widget/dialogs/list_dialog_widget';
import { NetImage } from '../../widget/pictures/net_image';
import { ChooseLineWidget } from '../livingroom/pages';
import { RoomSheets } from '../livingroom/sheets/room_sheets';
import type { Broadcast } from './broadcast';
import { chooseSource } from './choose_source';
import type { Looks } from './live_broadcast_page';

const LONGEST_TITLE = 50;
const COVER_FORM = 16 / 9;

interface Props {
  broadcast: Broadcast;
  looks: Looks;
}

export function SetUp({ broadcast, looks }: Props) {
  const page = usePage();
  useEffect(leaveFieldsWithKeyboard, []);
  return (
    <div className="absolute inset-0 flex flex-col justify-between px-32 pt-safe pb-safe text-white">
      <div className="absolute top-[calc(var(--safe-top)+42px)] right-12 flex">
        <IconButton icon="mobile_Live/icon_delete" label="关闭" size="size-28" onClick={page.close} />
      </div>
      <RoomCard broadcast={broadcast} cropsCover={looks.cropsCover} />
      <div className="mb-40 flex flex-col items-center">
        <Tools broadcast={broadcast} />
        <BigButton
          picture={looks.startButton}
          size="h-44 w-full text-18"
          className="mt-24"
          onTap={() => void broadcast.start()}
        >
          立即开播
        </BigButton>
        <p className="mt-12 text-12 text-shadow-[0_1px_2px_rgb(0_0_0/50%)]">
          开播即同意本平台的
          <button
            className="pressable py-8 text-gold"
            onClick={() => pageStack.push(CustomRoute(AgreementPage, { dictKey: 'zbgf' }))}
          >
            《直播规范条例》
          </button>
        </p>
      </div>
    </div>
  );
}

const RoomCard = observer(function RoomCard(props: { broadcast: Broadcast; cropsCover: boolean }) {
  const { room } = props.broadcast;
  const chooseType = () =>
    showSheet(ListDialogWidget, {
      list: room.typeNames,
      onItemClick: (index) => void room.chooseType(index),
    });
  return (
    <section className="mt-100 rounded-4 bg-black/40 px-12 text-12">
      <div className="flex h-36 items-center justify-between border-b-[0.5px] border-white/20">
        <CardButton icon="icon_classify" label="直播类型" onTap={chooseType}>
          {room.typeNames[room.typeIndex]}
        </CardButton>
        <CardButton icon="icon_setting" label="设置" onTap={() => void props.broadcast.openSettings()}>
          设置
        </CardButton>
      </div>
      <div className="flex items-center gap-10 py-8">
        <Cover {...props} />
        <textarea
          className="no-scrollbar h-42 min-w-0 grow resize-none bg-transparent text-14 leading-21 outline-none placeholder:text-white/60"
          placeholder="编辑直播标题..."
          aria-label="直播标题"
          rows={2}
          maxLength={LONGEST_TITLE}
          enterKeyHint="done"
          value={room.title}
          onChange={({ target, nativeEvent }) =>
            // What an input method shows while one still types isn't a title yet.
            room.changeTitle(
              target.value.replaceAll('\n', ''),
              nativeEvent instanceof InputEvent && nativeEvent.isComposing,
            )
          }
          onCompositionEnd={({ currentTarget }) => room.changeTitle(currentTarget.value)}
          onKeyDown={hideKeyboardOnEnter}
        />
      </div>
    </section>
  );
});

function CardButton(props: { icon: string; label: string; onTap: () => void; children: ReactNode }) {
  const { icon, label, onTap, children } = props;
  return (
    <button className="pressable flex h-full min-w-60 items-center gap-4" aria-label={label} onClick={onTap}>
      <img src={ownPicture(`mobile_Live/${icon}`)} alt="" className="size-16" />
      {children}
      <img src={ownPicture('mobile_Live/guide')} alt="" className="size-10 object-contain" />
    </button>
  );
}

const Cover = observer(function Cover({
  broadcast,
  cropsCover,
}: {
  broadcast: Broadcast;
  cropsCover: boolean;
}) {
  const { room, anchorEntity } = broadcast;
  async function change(source: Source) {
    const picture = await broadcast.pickPicture(source);
    if (!picture) return;
    if (!cropsCover) await room.changeCoverUncut(picture);
    else
      pageStack.push(CustomRoute(PictureCropPage, { picture, aspect: COVER_FORM, onCrop: room.changeCover }));
  }
  return (
    <button
      className="pressable relative h-50 w-88 shrink-0 overflow-hidden rounded-4 bg-white/15"
      onClick={() => chooseSource(change)}
    >
      <NetImage src={anchorEntity.cover} fallback="cover.jpg" className="size-full" />
      <span className="absolute inset-x-0 bottom-0 bg-black/50 text-10 leading-16">更换封面</span>
    </button>
  );
});

const Tools = observer(function Tools({ broadcast }: { broadcast: Broadcast }) {
  const { room, anchorEntity, definition } = broadcast;
  const mayChat = anchorEntity.chatState;
  const tools = [
    { icon: 'icon_shotturn', name: '翻转', onTap: () => void broadcast.flip() },
    {
      icon: 'icon_quality',
      name: '画质',
      onTap: () => showLightSheet(ChooseLineWidget, { definition, roomId: broadcast.id }),
    },
    {
      icon: mayChat ? 'icon_forbid' : 'icon_forbid_closed',
      name: mayChat ? '允许发言' : '全场禁言',
      onTap: () => void room.toggleChat(),
    },
    { icon: 'icon_share', name: '分享', onTap: () => RoomSheets.share(broadcast, false) },
  ];
  return (
    <div className="flex w-full text-shadow-[0_1px_2px_rgb(0_0_0/50%)]">
      {tools.map(({ icon, name, onTap }) => (
        <button
          key={name}
          className="pressable flex flex-1 flex-col items-center gap-4 text-12"
          onClick={onTap}
        >
          <img src={ownPicture(`mobile_Live/${icon}`)} alt="" className="size-36" />
          {name}
        </button>
      ))}
    </div>
  );
});
