// The five pages with the data of a match. Their bar and what stands around it is the host's.
import { observer } from 'mobx-react-lite';
import { TabPager } from '../../../widget/bars/tabs';
import { BasketballAnalysisPage } from './analysis_page';
import { BasketballCastPage } from './basketball_cast_page';
import { BasketballSituationPage } from './basketball_situation_page';
import { FootballCastPage } from './football_cast_page';
import { FootballSituationPage } from './football_situation_page';
import { BasketballInformationPage } from './information_page';
import type { MatchData } from './match_data';
import { BasketballDataPage } from './odds_page';

interface Props {
  match: MatchData;
  /** The first tab was swiped back. */
  onPastStart?: () => void;
}

export const MatchDataPages = observer(function MatchDataPages({ match, onPastStart }: Props) {
  return (
    <TabPager index={match.tab} onSettle={match.showTab} onPastStart={onPastStart}>
      {match.isBasketball ? (
        <BasketballSituationPage match={match} />
      ) : (
        <FootballSituationPage match={match} />
      )}
      {match.isBasketball ? <BasketballCastPage match={match} /> : <FootballCastPage match={match} />}
      <BasketballAnalysisPage match={match} />
      <BasketballInformationPage match={match} />
      <BasketballDataPage match={match} />
    </TabPager>
  );
});
