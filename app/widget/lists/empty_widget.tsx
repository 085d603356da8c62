// What a list or tab shows when there is nothing in it.
import { ownPicture } from '../../utils/pictures';

interface Props {
  image?: string;
  text?: string;
}

export function EmptyWidget({ image = 'common/img_blank', text = '暂无相关内容~' }: Props) {
  return (
    <div className="flex h-full flex-col items-center justify-center text-[0.24rem] text-slate night:text-mist">
      <img src={ownPicture(image)} alt="" className="size-[2.7rem] object-cover" />
      {text}
    </div>
  );
}
