import { useState } from 'react';
import { Football, GameModel } from '../../model/game_model';
import { GameBeginItems } from '../../pages/game/game_begin_items';
import { GameBeginItemsBody } from '../../pages/game/game_begin_items_body';
import { ViImage } from '../../widget/pictures/net_image';
import type { Exhibit } from '../exhibit';

function Strip() {
  const [body] = useState(() => {
    const strip = new GameBeginItemsBody();
    const scores = [
      [2, 0],
      [0, 0],
      [10, 11],
    ];
    strip.gameList = scores.map(([homeScore, awayScore], id) =>
      GameModel.create({
        football: Football.create({
          id,
          competitionName: '欧洲冠军联赛资格赛附加赛',
          matchTime: Math.floor(Date.now() / 1000),
          homeName: '门兴格拉德巴赫',
          awayName: '曼城',
          homeScore,
          awayScore,
          anchors: [],
        }),
      }),
    );
    return strip;
  });
  return <GameBeginItems body={body} />;
}

export default {
  title: 'Match strip, team logo',
  states: {
    'Current matches': Strip,
    'Logo that never comes': () => (
      <ViImage url="" errorImagePath="competition/team_logo_default.jpg" size={50} />
    ),
  },
} satisfies Exhibit;
