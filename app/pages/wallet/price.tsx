// What a gift has cost, in the currency that it was paid in.
import type { Reward } from '../../model/reward';
import { Diamond } from '../../widget/texts/diamond';
import { Silver } from '../../widget/texts/silver';

interface Props {
  reward: Pick<Reward, 'giftGold' | 'giftSilver'>;
  sign?: string;
}

export function Price({ reward: { giftGold, giftSilver }, sign = '' }: Props) {
  return (
    <span className="flex shrink-0 items-center gap-4 tabular-nums">
      {sign}
      {giftGold || giftSilver}
      {giftGold ? <Diamond className="size-16" /> : <Silver className="size-16" />}
    </span>
  );
}
