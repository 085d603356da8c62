// What the user has changed and the backend hasn't answered yet: a line at the upper edge says so, and later a word.
import { computed, observable, runInAction } from 'mobx';
import { HotEventBusUtils } from '../eventbus/event_bus_util';
import { OnWriteEvent } from '../eventbus/events';
import { type PageEntry, pageStack } from '../routers/page_stack';
import { ToastUtil } from './toast_util';

/** What comes sooner needs no sign. */
const SHOWN_AFTER = 1000;
const TOLD_AFTER = 15_000;

/** With the page on which each began. */
const awaited = observable.map<Promise<unknown>, PageEntry | undefined>([], { deep: false });

/** Who has moved on isn't reminded of it. */
const isInSight = (page: PageEntry | undefined) => !page?.isClosing && !page?.isCovered;

const isShown = computed(() => [...awaited.values()].some(isInSight));

export const awaitedWrites = {
  get isShown(): boolean {
    return isShown.get();
  },
};

HotEventBusUtils.on(OnWriteEvent, ({ answer }) => {
  const page = pageStack.topPage;
  const sign = setTimeout(() => runInAction(() => awaited.set(answer, page)), SHOWN_AFTER);
  const word = setTimeout(() => isInSight(page) && ToastUtil.show('仍在处理中，请稍候'), TOLD_AFTER);
  void answer.finally(() => {
    clearTimeout(sign);
    clearTimeout(word);
    runInAction(() => awaited.delete(answer));
  });
});
