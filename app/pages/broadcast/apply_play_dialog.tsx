// Tells who wants to broadcast that the real name comes first.
import { usePage } from '../../routers/page_context';
import { ownPicture } from '../../utils/pictures';
import { IconButton } from '../../widget/buttons/icon_button';

/**
 * Shows a card with one sentence and a button that closes the page entry it stands in, found
 * through usePage. ApplyPlayState opens it on top of the form and doesn't wait for it to close.
 */
export function ApplyPlayDialog() {
  const page = usePage();
  return (
    <section className="relative flex w-300 flex-col items-center gap-16 rounded-12 bg-white px-20 pt-32 pb-28 text-14 text-slate">
      <div className="absolute top-8 right-8 flex">
        <IconButton icon="home/icon_delete1" label="关闭" size="size-28 p-6" onClick={page.close} />
      </div>
      <img src={ownPicture('personal_center/blank_write')} alt="" className="w-160" />
      <p className="text-center">您需要通过实名制认证后才可开播哦~</p>
    </section>
  );
}
