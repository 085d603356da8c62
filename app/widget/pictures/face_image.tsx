// The face of a user or an anchor; a drawn one for whoever has none.
import { NetImage } from './net_image';

interface Props {
  src: string | null;
  /** Size and shape. */
  className: string;
}

export function FaceImage(props: Props) {
  return <NetImage fallback="personal_center/origin_profile" {...props} />;
}
