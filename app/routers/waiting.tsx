// Covers the page while the user waits for an answer.
import { when } from 'mobx';
import type { Answer } from '../http/ask';
import { Spinner } from './loading_dots';
import { FunctionUtil, type PageEntry } from './page_stack';

/** Covers the page until the caller closes it, or Back ends the wait. */
export function showLoading(): PageEntry {
  return FunctionUtil.popDialog2(LoadingDialog, {});
}

/** Covers the page until the answer is there. After Back a late one is dropped, and the user told nothing. */
export async function whileLoading<T>(work: Promise<Answer<T>>, loading = showLoading()): Promise<Answer<T>> {
  const givenUp = when(() => loading.isClosing).then((): Answer<T> => ({ ok: false, message: '' }));
  try {
    return await Promise.race([work, givenUp]);
  } finally {
    loading.close();
  }
}

function LoadingDialog() {
  return (
    <div
      className="flex size-100 items-center justify-center rounded-8 bg-white"
      role="progressbar"
      aria-label="加载中"
    >
      <Spinner />
    </div>
  );
}
