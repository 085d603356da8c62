// Ways to the state of pages that others have to reach while they are shown.
import { observable, runInAction } from 'mobx';

/** Observable, so that one can wait for a page that is still being fetched. */
class GlobalKey<S> {
  readonly #state = observable.box<S | null>(null, { deep: false });

  get currentState(): S | null {
    return this.#state.get();
  }
  set currentState(state: S | null) {
    runInAction(() => this.#state.set(state));
  }
}

/** The first list of the news page, which the index page asks to load. */
interface NewsRecommend {
  readonly typeId: number;
  getData(): void;
  getBannerList(): void;
}

interface IndexTabs {
  readonly tab: number;
  /** The short clips are in sight. */
  readonly showsClips: boolean;
  /** Name of the task that a banner praises. */
  readonly finishedTask: string;
  /** Shows the short-video tab, without more. */
  changePage(): void;
}

interface GoodLookingTabs {
  readonly tab: number;
  showTab(index: number): void;
}

export class KeySingle {
  static readonly instance = new KeySingle();

  readonly newsRecommendKey = new GlobalKey<NewsRecommend>();
  readonly indexPageKey = new GlobalKey<IndexTabs>();
  readonly goodLookingTabKey = new GlobalKey<GoodLookingTabs>();
}
