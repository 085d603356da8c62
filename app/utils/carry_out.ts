// Changes at the backend, with the page covered until they are done.
import { answer } from '../http/ask';
import type { Request } from '../http/dio_manager';
import { whileLoading } from '../routers/waiting';
import { ToastUtil } from './toast_util';

/** What was done is taken over also when the user has stopped waiting. False when it failed or nobody waits. */
export async function carryOut(request: Request, take: () => void): Promise<boolean> {
  const done = answer(request, () => null).then((outcome) => {
    if (outcome.ok) take();
    return outcome;
  });
  const outcome = await whileLoading(done);
  if (!outcome.ok) ToastUtil.show(outcome.message);
  return outcome.ok;
}
