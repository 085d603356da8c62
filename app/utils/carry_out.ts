// Changes at the backend, with the page covered until they are done.
import type { Answer } from '../http/ask';
import { whileLoading } from '../routers/waiting';
import { ToastUtil } from './toast_util';

/** What was done is taken over also when the user has stopped waiting. False when it failed or nobody waits. */
export async function carryOut<T>(request: Promise<Answer<T>>, take: (value: T) => void): Promise<boolean> {
  const done = request.then((outcome) => {
    if (outcome.ok) take(outcome.value);
    return outcome;
  });
  const outcome = await whileLoading(done);
  if (!outcome.ok) ToastUtil.show(outcome.message);
  return outcome.ok;
}
