import { globSync, readFileSync } from 'node:fs';
import path from 'node:path';

const ROOT = path.resolve(import.meta.dirname, '../..');
const QUOTED_PAIR = /(['"])((?:(?!\1).)+)\1,\s*(['"])((?:(?!\3).)+)\3/g;

/** Every Swahili wording of each English text, read from the source of the screens and of the server. */
export function swahiliPhrases(): Map<string, string[]> {
  const phrases = new Map<string, string[]>();
  for (const file of globSync(`${ROOT}/{web,server}/**/*.{ts,tsx}`)) {
    for (const [, , english = '', , swahili = ''] of readFileSync(file, 'utf8').matchAll(QUOTED_PAIR)) {
      phrases.set(english, [...new Set(phrases.get(english)).add(swahili)]);
    }
  }
  return phrases;
}
