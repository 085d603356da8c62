import { AnchorLevel } from '../../widget/texts/anchor_level';
import { UserLevel } from '../../widget/texts/user_level';
import type { Exhibit } from '../exhibit';

const GRADES = [1, 5, 12, 30];

export default {
  title: 'Level badges',
  states: {
    Users: () => (
      <p className="flex gap-10 px-16">
        {GRADES.map((grade) => (
          <UserLevel key={grade} grade={grade} />
        ))}
      </p>
    ),
    Anchors: () => (
      <p className="flex gap-10 px-16">
        {GRADES.map((grade) => (
          <AnchorLevel key={grade} grade={grade} />
        ))}
      </p>
    ),
  },
} satisfies Exhibit;
