// Lays a news report out as its writers do: pictures, a quote, and a table, a gallery or a list.
import { illustrations, type Illustration } from '../pictures/pictures';
import { settings } from '../settings';
import { newsBody, quotes, type Report } from './article_texts';
import { places } from './match_texts';
import type { Random } from './random';

/** Of its subject, from another one on for each article. */
export function illustrationsFor(typeId: number, number: number): Illustration[] {
  // Types count from 1 and the array from 0, so type 0 has no pictures and must not be passed in.
  const pictures = illustrations[typeId - 1];
  // The start moves on by one picture after a full round of subjects. With four subjects of five
  // pictures each, article 9 starts at floor(9 / 4) % 5 = 2, and the pictures before that one
  // follow at the end.
  const first = Math.floor(number / illustrations.length) % pictures.length;
  return [...pictures.slice(first), ...pictures.slice(0, first)];
}

export function articleHtml(
  random: Random,
  typeId: number,
  [, intro, story]: Report,
  number: number,
  pictures: Illustration[],
): string {
  // The first paragraph stands above the quote, the next two before the extra part, and the last
  // one after it.
  const [first, ...rest] = random.some(newsBody[typeId], 4).map(paragraph);
  const [words, speaker] = random.pick(quotes);
  // The remainder chooses: article 6 gets standings, 7 a gallery, 8 a timetable. All three are
  // called with the same arguments, which is why gallery takes a random source it doesn't use.
  const extra = [standings, gallery, timetable][number % 3];
  return [
    `<p><strong>${intro}</strong></p>`,
    paragraph(story),
    figure(pictures[0], number % 2 === 0, '图：本报记者 现场拍摄'),
    first,
    `<blockquote>“${words}”<br>—— ${speaker}</blockquote>`,
    ...rest.slice(0, 2),
    extra(random, pictures.slice(1)),
    ...rest.slice(2),
    links(number),
  ].join('');
}

const paragraph = (text: string) => `<p>${text}</p>`;

/** Some editors write down how large a picture is, others don't. */
function figure({ path, width, height }: Illustration, tellsSize: boolean, caption: string) {
  const size = tellsSize ? ` width="${width}" height="${height}"` : '';
  return `<figure><img src="[domain]${path}"${size} alt="${caption}"><figcaption>${caption}</figcaption></figure>`;
}

/**
 * Each team has 18 matches. Wins fall from 14 by two a row, so the points are 42, 37, 30, 25, 18
 * and 13 and keep to the order of the ranks.
 */
function standings(random: Random) {
  const rows = random.some(places, 6).map((place, i) => {
    const won = 14 - i * 2;
    return [i + 1, place, 18, won, 18 - won, won * 3 + (i % 2)];
  });
  const cells = (row: (string | number)[], tag: string) =>
    `<tr>${row.map((cell) => `<${tag}>${cell}</${tag}>`).join('')}</tr>`;
  const head = cells(['名次', '队伍', '场次', '胜', '负', '积分'], 'th');
  return `<h3>最新排名</h3><table><thead>${head}</thead><tbody>${rows.map((row) => cells(row, 'td')).join('')}</tbody></table>`;
}

/**
 * Needs a picture for each of its three captions, as figure can't take apart a missing one. With
 * the cover and the leading picture, that makes five for a subject.
 */
function gallery(_random: Random, pictures: Illustration[]) {
  const captions = ['赛前热身，气氛轻松', '看台上的每一张脸都写着期待', '终场以后，谁也不想先离开'];
  return `<h3>图集</h3>${captions.map((caption, i) => figure(pictures[i], true, caption)).join('')}`;
}

function timetable(random: Random) {
  // The string is read by its index, one character for each of the three places.
  const days = random.some(places, 3).map((place, i) => `<li>周${'三五日'[i]} 19:30，${place}主场</li>`);
  return `<h3>接下来的安排</h3><ul>${days.join('')}</ul>`;
}

/**
 * Points to the article four places further on and wraps after forty: number 38 gives 42 % 40 = 2,
 * hence id 400003. The base must match the first id in makeArticles.
 */
const links = (number: number) =>
  `<p>延伸阅读：<a href="${settings.httpUrl}web/article/${400001 + ((number + 4) % 40)}">同类报道</a>，` +
  `<a href="https://example.com/tickets">购票与观赛指南</a></p>`;
