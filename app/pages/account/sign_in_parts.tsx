// What the sign-in pages share: their frame, and the phone number with its dial code.
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useRef } from 'react';
import { keepCursor } from '../../platform/keyboard';
import { usePage } from '../../routers/page_context';
import { CustomRoute, pageStack } from '../../routers/page_stack';
import { AgreementPage } from '../../routers/pages';
import { ownPicture } from '../../utils/pictures';
import type { PhoneForm } from './phone_form';

export function SignInFrame({ title, children }: { title: string; children: ReactNode }) {
  const page = usePage();
  return (
    <div className="no-scrollbar h-full overflow-x-hidden overflow-y-auto bg-linear-to-b from-[#fff3e2] to-white to-[2.6rem]">
      <form
        className="flex min-h-full flex-col px-24 pt-safe pb-safe"
        onSubmit={(event) => event.preventDefault()}
      >
        <button
          type="button"
          className="pressable -ml-24 flex h-45 w-60 shrink-0 items-center pl-16"
          aria-label="返回"
          onClick={page.close}
        >
          <img src={ownPicture('personal_center/icon_return')} alt="" className="size-18 object-contain" />
        </button>
        <h1 className="mt-16 mb-24 text-24 font-semibold">{title}</h1>
        {children}
      </form>
    </div>
  );
}

const BOX = 'flex h-50 shrink-0 items-center rounded-8 border bg-white px-14 transition-colors';

export const PhoneBox = observer(function PhoneBox({ form }: { form: PhoneForm }) {
  const field = useRef<HTMLInputElement>(null);
  return (
    <div className={clsx(BOX, form.isRefused ? 'border-alert' : 'border-line focus-within:border-gold')}>
      <img src={ownPicture('personal_center/icon_cellphone')} alt="" className="size-20 shrink-0" />
      <button
        type="button"
        className="pressable flex h-full shrink-0 items-center gap-4 px-10 text-16"
        aria-label={`国家/地区 +${form.area}`}
        onClick={form.chooseArea}
      >
        +{form.area}
        <img src={ownPicture('personal_center/icon_down')} alt="" className="size-10 object-contain" />
      </button>
      <i className="h-18 w-1 shrink-0 bg-line" />
      <input
        ref={field}
        type="tel"
        autoComplete="tel-national"
        className="h-full min-w-0 grow bg-transparent px-12 text-16 placeholder:text-[#bbc3cb]"
        placeholder="输入手机号"
        aria-label="手机号"
        aria-invalid={form.isRefused}
        value={form.phone}
        onChange={(event) => form.type(event.target.value)}
      />
      {form.phone && (
        <button
          type="button"
          className="pressable -mr-14 shrink-0 p-14"
          // From the number, the next key leads to the password.
          tabIndex={-1}
          aria-label="清空"
          onClick={() => {
            form.clear();
            field.current?.focus();
          }}
        >
          <img src={ownPicture('personal_center/icon_delete2')} alt="" className="size-18" />
        </button>
      )}
    </div>
  );
});

interface PasswordProps {
  value: string;
  hint: string;
  isHidden: boolean;
  isNew?: boolean;
  onType: (password: string) => void;
  onToggle: () => void;
  className?: string;
}

export function PasswordBox({ value, hint, isHidden, isNew, onType, onToggle, className }: PasswordProps) {
  return (
    <div className={clsx(BOX, 'border-line focus-within:border-gold', className)} onMouseDown={keepCursor}>
      <img src={ownPicture('personal_center/icon_locked')} alt="" className="size-20" />
      <input
        type={isHidden ? 'password' : 'text'}
        autoComplete={isNew ? 'new-password' : 'current-password'}
        autoCapitalize="off"
        autoCorrect="off"
        spellCheck={false}
        className="h-full min-w-0 grow bg-transparent px-12 text-16 placeholder:text-[#bbc3cb]"
        placeholder={hint}
        aria-label="密码"
        value={value}
        onChange={(event) => onType(event.target.value)}
      />
      <button
        type="button"
        className="pressable -mr-14 shrink-0 p-14"
        aria-label={isHidden ? '显示密码' : '隐藏密码'}
        onClick={onToggle}
      >
        <img
          src={ownPicture(isHidden ? 'personal_center/icon_eyesclosed' : 'personal_center/icon_eyesopen')}
          alt=""
          className="size-20 object-contain"
        />
      </button>
    </div>
  );
}

export function AgreementLine() {
  return (
    <p className="mt-4 text-center text-12 text-slate">
      点击按钮即同意本平台
      <button
        type="button"
        className="pressable py-10 text-gold"
        onClick={() => pageStack.push(CustomRoute(AgreementPage, { dictKey: 'yhxy' }))}
      >
        《服务协议》
      </button>
    </p>
  );
}
