// /voice/mp3: makes an MP3 of what a browser recorded, since browsers write formats that not every phone plays.
import { MB, type MediaWork } from './media/media_work';

const WRITE = '-vn -ac 1 -ar 44100 -b:a 64k'.split(' ');

export function voiceRoutes(media: MediaWork) {
  media.post('/voice/mp3', { largest: 20 * MB, longest: 60_000, plays: 30 * 60 }, async (recording) => ({
    file: await recording.make('voice.mp3', { write: WRITE }),
    type: 'audio/mpeg',
  }));
}
