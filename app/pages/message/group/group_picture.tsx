// A group's picture, made of its members' faces.
import { observer } from 'mobx-react-lite';
import type { PrivateMessage } from '../../../model/private_message';
import { FaceImage } from '../../../widget/pictures/face_image';
import type { NineGridType } from '../../../widget/pictures/nine_grid_layout';
import { NineGridView } from '../../../widget/pictures/nine_grid_view';

interface Props {
  members: readonly PrivateMessage[];
  size?: number;
  type?: NineGridType;
  className?: string;
}

export const GroupPicture = observer(function GroupPicture({
  members,
  size = 40,
  type = 'weChatGp',
  className = 'rounded-4 bg-[#e9ecf0]',
}: Props) {
  return (
    <NineGridView
      type={type}
      width={size}
      height={size}
      itemCount={members.length}
      itemBuilder={(index) => <FaceImage src={members[index].face} className="size-full" />}
      className={className}
    />
  );
});
