// A notice with one button. Opened by `FunctionUtil.popDialog(SyTipWidget, { text })`.
import { usePage } from '../../routers/page_context';
import { ownPicture } from '../../utils/pictures';
import { ButtonDefault } from '../buttons/button_default';

export function SyTipWidget({ text }: { text: string }) {
  const page = usePage();
  return (
    <div
      className="flex min-h-175 w-280 flex-col rounded-8 bg-white px-16 pb-15"
      role="alertdialog"
      aria-label="提示"
    >
      <h2
        className="h-37 shrink-0 bg-size-[100%_100%] pt-12 text-center text-18 leading-25 font-bold"
        style={{ backgroundImage: `url(${ownPicture('mobile_Live/bg_decoration')})` }}
      >
        提示
      </h2>
      <p className="flex grow items-center justify-center py-12 text-14">{text}</p>
      <ButtonDefault text="我知道了" fontSize={18} height={44} onTap={page.close} />
    </div>
  );
}
