// Where a user applies to become an anchor, and sees how the application stands.
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useRef } from 'react';
import { signedIn } from '../../http/signed_in';
import { type Source, pickPicture } from '../../platform/picture_picker';
import { usePageState } from '../../routers/page_context';
import { showSheet } from '../../routers/page_stack';
import { ownPicture } from '../../utils/pictures';
import { TitleBar } from '../../widget/bars/title_bar';
import { BigButton } from '../../widget/buttons/big_button';
import { ListDialogWidget } from '../../widget/dialogs/list_dialog_widget';
import { useLeaving } from '../../widget/dialogs/use_leaving';
import { BlobImage } from '../../widget/pictures/blob_image';
import { ApplyPlayState, Review } from './apply_play';
import { chooseSource } from './choose_source';
import type { IdPhoto } from './id_photo';

/**
 * Draws the form that ApplyPlayState holds and passes taps and typing back to it; no form data is
 * kept here. The page makes the state through usePageState and hands it to its parts, which are
 * observers of their own, so that a keystroke or a second of the countdown redraws only the part
 * that reads it. Whether the application is waiting for review is worked out once at the top: it
 * locks the fields and photos and takes away the code row and the submit button.
 */
const NOTES = [
  '注意事项： ',
  '1.每个证件只能绑定一个账号。 ',
  '2.证件照不清晰或者与输入信息不匹配，将导致实名认证被驳回 ',
  '3.您提供的证件信息将收到严格的保护，仅用于身份的验证，未经本人许可不会用于其他用途。 ',
  '4.除原证件无效（如：改名、移民）等特殊情况外，实名认证审核通过后将不允许修改。',
];

export const ApplyPlayPage = observer(function ApplyPlayPage() {
  const state = usePageState((page) => new ApplyPlayState(page));
  // Passed as a function, so the question is worked out from the form as it is when the user
  // leaves and not as it was when drawn.
  const leave = useLeaving(() => state.loss);
  const isWaiting = state.state === Review.WAITING;
  const scroller = useRef<HTMLDivElement>(null);
  // The review's state stands above the form, and the button that has sent it below.
  useEffect(() => {
    // Also runs when the page first appears, where the form is at the top anyway. A reload that
    // leaves the application refused changes nothing in isWaiting and so doesn't move the page.
    scroller.current?.scrollTo({ top: 0, behavior: 'smooth' });
  }, [isWaiting]);
  return (
    <div className="flex h-full flex-col bg-white">
      <TitleBar title="我要开播" onBack={leave} />
      <div
        ref={scroller}
        className="no-scrollbar min-h-0 grow overflow-y-auto border-t-10 border-paper pb-safe"
      >
        <Message state={state} />
        <Form state={state} isWaiting={isWaiting} />
        <div className="h-12 bg-paper" />
        <section className="px-16 pt-16 pb-24">
          <h2 className="mb-12 text-14">上传照片</h2>
          {state.photos.map((photo) => (
            <PhotoRow key={photo.look.kind} photo={photo} isFixed={isWaiting} />
          ))}
          <p className="mt-8 text-12 leading-18 whitespace-pre-line text-mist">{NOTES.join('\n')}</p>
          {!isWaiting && (
            <>
              <BigButton
                size="h-49 w-full text-18"
                className="mt-20"
                onTap={() => void state.submitApplyInfo()}
              >
                {state.state === Review.REFUSED ? '提交修改' : '提交'}
              </BigButton>
              <p className="mt-12 text-center text-12 text-gold">
                提交表示已了解并同意本平台实名认证的注意事项
              </p>
            </>
          )}
        </section>
      </div>
    </div>
  );
});

/**
 * Draws a notice for a waiting or a refused application, the latter with the reason that came with
 * it. Before there is an application the state is 0 and nothing is drawn. An approved one needs no
 * notice, since the state replaces the whole page then.
 */
const Message = observer(function Message({ state }: { state: ApplyPlayState }) {
  if (state.state === Review.WAITING)
    return (
      <p className="m-12 flex items-center gap-6 rounded-8 bg-[#fdf6ec] p-12 text-12 text-gold">
        <img src={ownPicture('personal_center/icon_waiting')} alt="" className="size-15" />
        信息审核中，请耐心等待
      </p>
    );
  if (state.state !== Review.REFUSED) return null;
  return (
    <div className="m-12 flex gap-6 rounded-8 bg-[#fff1f1] p-12 text-12 text-[#ff2424]">
      <img src={ownPicture('personal_center/icon_delete')} alt="" className="size-15 shrink-0" />
      <div className="min-w-0">
        <p className="font-semibold">审核未通过</p>
        <p className="mt-4 wrap-anywhere">{state.applyInfo?.reason}</p>
      </div>
    </div>
  );
});

const Form = observer(function Form({ state, isWaiting }: { state: ApplyPlayState; isWaiting: boolean }) {
  // With nothing chosen selectedType is -1, so the look-up in types gives undefined and the row
  // falls back to its grey prompt.
  const { types, selectedType } = state;
  // The sheet's list has to keep the order of types, because selectType takes the place of the
  // tapped entry. That is also why a type without a name still gets an empty entry instead of
  // being left out. selectType can be passed as it is, being bound to the state.
  const chooseType = () =>
    showSheet(ListDialogWidget, { list: types.map(({ name }) => name ?? ''), onItemClick: state.selectType });
  // Builds an input whose text lives in the state under the same name. What is given in `more`
  // comes last and therefore wins over the defaults, which is how the code field gets its own
  // onChange.
  const field = (name: 'realname' | 'idcard' | 'code', hint: string, more = {}) => (
    <input
      className="h-full w-full min-w-0 bg-transparent text-right placeholder:text-mist"
      placeholder={hint}
      value={state[name]}
      readOnly={isWaiting}
      maxLength={50}
      onChange={({ target }) => state.type(name, target.value)}
      {...more}
    />
  );
  // The phone number is only shown: it belongs to the signed-in user, whose number getSms also
  // sends the code to.
  return (
    <div className="px-16 text-14">
      <Row label="姓名">{field('realname', '请输入姓名')}</Row>
      <Row label="手机号">{signedIn.user?.phone}</Row>
      {!isWaiting && (
        <Row label="验证码" action={<CodeButton state={state} />}>
          {field('code', '请输入验证码', {
            inputMode: 'numeric',
            autoComplete: 'one-time-code',
            // Replaces the default handler to keep digits only: a pasted "12 3a4" becomes "1234".
            // As the input shows the state's text, the other characters vanish from the field,
            // too.
            onChange: ({ target }: { target: HTMLInputElement }) =>
              state.type('code', target.value.replace(/\D/g, '')),
          })}
        </Row>
      )}
      <Row label="身份证号">{field('idcard', '输入身份证号', { autoCapitalize: 'characters' })}</Row>
      <Row label="直播类型">
        <button
          className="pressable flex h-full w-full items-center justify-end"
          disabled={isWaiting}
          onClick={chooseType}
        >
          <span className={clsx(selectedType < 0 && 'text-mist')}>
            {types[selectedType]?.name ?? '请选择直播类型'}
          </span>
          {!isWaiting && (
            <img src={ownPicture('personal_center/icon_enter')} alt="" className="-mr-4 size-20" />
          )}
        </button>
      </Row>
    </div>
  );
});

/**
 * The label keeps its width and the content takes the rest; min-w-0 lets a long text shrink
 * instead of pushing the row wider. It needs no observer, because Form has already read the state
 * for the children it passes in.
 */
function Row(props: { label: string; action?: ReactNode; children: ReactNode }) {
  const { label, action, children } = props;
  return (
    <div className="flex h-45 items-center gap-12 border-b-[0.5px] border-line last:border-0">
      <span className="shrink-0 text-slate">{label}</span>
      {action}
      <div className="flex h-full min-w-0 grow items-center justify-end">{children}</div>
    </div>
  );
}

/**
 * Apart from Form so that the countdown redraws this button alone. It only looks disabled while
 * seconds are left: a tap still reaches getSms, which ignores it.
 */
const CodeButton = observer(function CodeButton({ state }: { state: ApplyPlayState }) {
  return (
    <button
      className={clsx(
        'h-24 shrink-0 rounded-full px-12 text-10 text-white',
        state.countdown > 0 ? 'bg-[#bbc3cb]' : 'pressable bg-gold',
      )}
      onClick={() => void state.getSms()}
    >
      {state.codeButtonText}
    </button>
  );
});

/**
 * The keys are the values of a photo's progress that deserve a label. With no progress to tell,
 * PhotoRow leaves the strip out.
 */
const PROGRESS = { uploading: '上传中…', failed: '上传失败，请重新选择' };

/**
 * Reads the photo's own fields while drawing, so a change in one photo redraws its row and not the
 * others. The button shows the picture at hand, or an invitation to add one, beside a sample of
 * how it should look.
 */
const PhotoRow = observer(function PhotoRow({ photo, isFixed }: { photo: IdPhoto; isFixed: boolean }) {
  const { file, look, progress } = photo;
  // Called with the source the user has chosen, camera or album alike; the upload then starts
  // within pick.
  const change = async (source: Source) => {
    const picked = await pickPicture(source);
    // Nothing picked leaves the photo as it was, with its saved path still good for sending.
    if (picked) await photo.pick(picked);
  };
  const box = 'h-109 w-full rounded-8 object-cover';
  return (
    <div className="mb-12 grid grid-cols-2 gap-x-10 gap-y-6 text-center text-12 text-mist">
      <button
        className="pressable relative overflow-hidden rounded-8"
        aria-label={look.name}
        disabled={isFixed}
        onClick={() => chooseSource(change)}
      >
        {file ? (
          <BlobImage file={file} className={box} />
        ) : (
          <img src={ownPicture('personal_center/img_add')} alt="" className={box} />
        )}
        {progress && (
          <span className="absolute inset-x-0 bottom-0 bg-black/50 py-4 text-white">
            {PROGRESS[progress]}
          </span>
        )}
      </button>
      <img src={ownPicture(`personal_center/${look.sample}`)} alt="" className={box} />
      <span>{look.name}</span>
      <span>示例</span>
    </div>
  );
});
