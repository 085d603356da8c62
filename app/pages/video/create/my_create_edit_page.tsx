// The publish form: cover, title, category and origin of a video.
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { Constant } from '../../../constant/constant';
import { hideKeyboardOnEnter } from '../../../platform/keyboard';
import { usePage } from '../../../routers/page_context';
import { CustomRoute, CustomScaleRoute, pageStack, showSheet } from '../../../routers/page_stack';
import { ownPicture } from '../../../utils/pictures';
import { MyAppBar } from '../../../widget/bars/my_app_bar';
import { BigButton } from '../../../widget/buttons/big_button';
import { ListDialogWidget } from '../../../widget/dialogs/list_dialog_widget';
import { useLeaving } from '../../../widget/dialogs/use_leaving';
import { BlobImage } from '../../../widget/pictures/blob_image';
import { NetImage } from '../../../widget/pictures/net_image';
import { MyCreateSelectCoverPage, MyCreateVideoPlay } from '../pages';
import { ATTRIBUTES, type Draft, MyCreateEditController } from './my_create_edit_controller';

export const MyCreateEditPage = observer(function MyCreateEditPage({ draft }: { draft: Draft }) {
  const page = usePage();
  const state = useState(() => new MyCreateEditController(draft))[0];
  const leave = useLeaving(() => state.loss);
  return (
    <div className="flex h-full flex-col bg-white">
      <MyAppBar title="视频信息" onBack={leave} />
      <form
        className="no-scrollbar min-h-0 grow overflow-y-auto px-16 pb-safe"
        onSubmit={(event) => event.preventDefault()}
      >
        <Cover state={state} />
        <label className="mt-24 block border-b-[0.5px] border-line pb-12">
          <span className="text-14 text-slate">标题</span>
          <input
            className="mt-10 block w-full bg-transparent text-14 outline-none placeholder:text-[0.26rem] placeholder:text-mist"
            placeholder="视频标题不超过20字~填写标题会有更多的赞哦~"
            value={state.title}
            enterKeyHint="done"
            onChange={(event) => state.setTitle(event.target.value)}
            onKeyDown={hideKeyboardOnEnter}
          />
        </label>
        <Choice
          label="分类"
          hint="选择视频类型"
          chosen={state.category?.name}
          options={Constant.videoType?.map(({ name }) => name) ?? []}
          onChoose={state.selectCategory}
        />
        <Choice
          label="属性"
          hint="选择视频属性"
          chosen={state.attribute?.title}
          options={ATTRIBUTES.map(({ title }) => title)}
          onChoose={state.selectAttribute}
        />
        <div className="flex h-72 items-center justify-end">
          {state.isRecorded && <SaveCopy state={state} />}
        </div>
        <BigButton
          picture="common/bigbutton"
          size="h-44 w-full text-17"
          onTap={() => !page.isClosing && state.publish()}
        >
          确认发布
        </BigButton>
        <p className="mt-12 mb-24 text-center text-12 text-mist">
          发布即表示同意本平台<span className="text-gold">《视频发布相关管理公告》</span>
        </p>
      </form>
    </div>
  );
});

const Cover = observer(function Cover({ state }: { state: MyCreateEditController }) {
  const { draft, cover } = state;
  const source = 'clip' in draft ? draft.clip : draft.edited.video;
  const picture = 'size-full rounded-8 object-cover';
  const chooseCover = () =>
    pageStack.push(
      CustomRoute(MyCreateSelectCoverPage, {
        source,
        onFrame: state.takeFrame,
        onPicture: state.checkCover,
      }),
    );
  return (
    <div className="mt-20 flex flex-col items-center gap-14">
      <button
        type="button"
        className="pressable relative h-186 w-140 overflow-hidden rounded-8 bg-paper"
        onClick={chooseCover}
      >
        {cover ? (
          <BlobImage file={cover} alt="封面" className={picture} />
        ) : (
          <NetImage src={'edited' in draft ? draft.edited.videoCover : null} alt="封面" className={picture} />
        )}
        <span className="absolute inset-x-0 bottom-0 bg-black/60 py-6 text-12 text-white">修改封面</span>
      </button>
      <button
        type="button"
        className="pressable text-14 font-bold text-gold"
        onClick={() => pageStack.push(CustomScaleRoute(MyCreateVideoPlay, { source }))}
      >
        预览完整视频 &gt;&gt;
      </button>
    </div>
  );
});

interface ChoiceProps {
  label: string;
  hint: string;
  chosen: string | undefined;
  options: readonly string[];
  onChoose: (index: number) => void;
}

function Choice({ label, hint, chosen, options, onChoose }: ChoiceProps) {
  return (
    <button
      type="button"
      className="flex h-48 w-full items-center gap-6 border-b-[0.5px] border-line text-14 active:opacity-60"
      onClick={() => showSheet(ListDialogWidget, { list: options, onItemClick: onChoose })}
    >
      <span className="grow text-left text-slate">{label}</span>
      <span className={chosen ? 'text-black' : 'text-mist'}>{chosen ?? hint}</span>
      <img src={ownPicture('personal_center/icon_enter')} alt="" className="size-14 object-contain" />
    </button>
  );
}

const SaveCopy = observer(function SaveCopy({ state }: { state: MyCreateEditController }) {
  return (
    <button
      type="button"
      role="checkbox"
      aria-checked={state.select}
      className="-mr-8 flex items-center gap-6 p-8 text-12 text-slate"
      onClick={state.toggleSelect}
    >
      <img
        src={ownPicture(`video_message/${state.select ? 'icon_selected' : 'icon_uncheck'}`)}
        alt=""
        className="size-14"
      />
      同时保存到本地
    </button>
  );
});
