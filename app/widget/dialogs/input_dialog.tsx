// The card of the dialogs that ask for one line of text.
import { type FormEvent, type ReactNode, useRef, useState } from 'react';
import { usePage } from '../../routers/page_context';
import { ownPicture } from '../../utils/pictures';
import { buttonGround } from '../buttons/button_ground';

interface Props {
  title: string;
  hint: string;
  /** What the button does. */
  action?: string;
  /** Between title and field. */
  children?: ReactNode;
  maxLength?: number;
  /** Gets the text without blanks around it. The dialog closes on true, unless its user has gone on writing. */
  save: (text: string) => boolean | Promise<boolean>;
}

export function InputDialog({ title, hint, action = '保存', children, maxLength, save }: Props) {
  const page = usePage();
  const [text, setText] = useState('');
  const [isSaving, setIsSaving] = useState(false);
  const field = useRef<HTMLInputElement>(null);

  async function submit(event: FormEvent) {
    event.preventDefault();
    if (isSaving || page.isClosing) return;
    setIsSaving(true);
    try {
      if ((await save(text.trim())) && field.current?.value === text) page.close();
    } finally {
      setIsSaving(false);
    }
  }

  return (
    <form
      role="dialog"
      aria-label={title}
      className="relative isolate flex w-280 flex-col items-center gap-12 overflow-hidden rounded-4 bg-white px-12 py-14"
      onSubmit={submit}
    >
      <img
        src={ownPicture('mobile_Live/bg_decoration')}
        alt=""
        className="absolute inset-x-0 top-0 -z-1 h-50 w-full"
      />
      <h2 className="text-18 font-semibold">{title}</h2>
      {children}
      <input
        ref={field}
        autoFocus
        value={text}
        onChange={(event) => setText(event.target.value)}
        placeholder={hint}
        maxLength={maxLength}
        enterKeyHint="done"
        className="w-full rounded-4 bg-paper p-12 text-center text-14 placeholder:text-[#bbc3cb]"
      />
      <button
        className="pressable h-44 w-full rounded-8 text-18 font-semibold text-white disabled:opacity-60"
        style={buttonGround('common/bigbutton2')}
        disabled={isSaving}
      >
        {action}
      </button>
      <button
        type="button"
        aria-label="关闭"
        className="pressable absolute top-8 right-8 size-34"
        onClick={page.close}
      >
        <img src={ownPicture('mobile_Live/icon_delete2')} alt="" className="size-full" />
      </button>
    </form>
  );
}
