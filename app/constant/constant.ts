// Settings and values that the whole app shares. They live for one run.
import { makeAutoObservable } from 'mobx';

class ConstantValues {
  // Addresses, replaced by the configuration at start-up.
  pictureUrl = '';
  imUrl = '';
  webUrl = '/';
  /** Empty until configured, so that a sign-in token never goes to a made-up address. */
  chatUrl = '';
  chatUploadUrl = '/api/';

  /** While true, pages hide coins, gifts and recharge. */
  check = false;
  check_str1 = '积分';
  videoType: { id: number; name: string }[] | null = null;
  minWager = 0;
  /** Largest picture and video that a chat may send, in bytes; 0 is no limit. */
  imageSize = 0;
  videoSize = 0;

  /** A sign-in page is open; there is never a second one. */
  openLogin = false;
  /** 1 basketball, 2 football. */
  ballType = 2;
  /** The full-screen player takes no taps but on its lock. */
  isLock = false;

  /** Limits of what users may publish. */
  videoConfig: Record<string, unknown> | null = null;
  /** Counted towards the next reward for reading or watching. */
  getSilverSecond = 0;
  /** Such a reward is being asked for. */
  silverHttp = false;

  constructor() {
    makeAutoObservable(this);
  }
}

export const Constant = new ConstantValues();
