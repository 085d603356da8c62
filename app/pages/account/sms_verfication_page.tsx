// Sends a code to a phone, and does with it what the opening page wants: sign in, bind the phone to a WeChat
// account, change the password, or sign in for as long as it takes to set a new one.
import { observer } from 'mobx-react-lite';
import { usePageState } from '../../routers/page_context';
import { CellInputWidget } from '../../widget/inputs/cell_input';
import { SignInFrame } from './sign_in_parts';
import { type SMSVerficationProps, SMSVerficationPageState } from './sms_verfication_page_state';

export const SMSVerficationPage = observer(function SMSVerficationPage(props: SMSVerficationProps) {
  const state = usePageState((page) => new SMSVerficationPageState(page, props));
  return (
    <SignInFrame title={state.title}>
      {/* The outer cells end where the title begins. */}
      <div className="-mx-[calc((100%-192px)/6)]">
        <CellInputWidget key={state.attempt} onType={state.type} inputCompleteCallback={state.useCode} />
      </div>
      <div className="mt-20 flex items-center justify-between gap-12 text-12 text-slate">
        <p>{state.hint}</p>
        <button
          type="button"
          className="pressable h-28 shrink-0 rounded-full border border-gold px-12 text-gold tabular-nums aria-disabled:border-line aria-disabled:text-mist"
          aria-disabled={state.isRequesting || state.secondsLeft > 0}
          onClick={state.resend}
        >
          {state.resendLabel}
        </button>
      </div>
    </SignInFrame>
  );
});
