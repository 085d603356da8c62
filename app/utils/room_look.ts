// Whether live rooms are dark: by the time of day, until the viewer chooses. The portrait room and full screen always are.
import { SpUtil } from '../platform/sp_util';

export const roomLook = {
  get isBlack(): boolean {
    return SpUtil.getBool('isBlack', true);
  },
  set isBlack(isBlack: boolean) {
    SpUtil.putBool('isBlack', isBlack);
  },
};
