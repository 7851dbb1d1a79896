/*
 * Finds the web view's speech recognition constructor, prefixed or not, and builds an instance set
 * to the page's language. The caller attaches `onresult` and starts it.
 */
import { fieldsOf } from '#contract/fields.ts';
import { lang } from '#core/language.ts';

export interface Recogniser extends EventTarget {
  lang: string;
  interimResults: boolean;
  continuous: boolean;
  maxAlternatives: number;
  onresult: (event: { results: ArrayLike<ArrayLike<{ transcript: string }>> }) => void;
  start(): void;
  stop(): void;
}

type Speech = Partial<Record<'SpeechRecognition' | 'webkitSpeechRecognition', new () => Recogniser>>;

/** The web view's own ear for the page's language, where it has one. */
export function createRecogniser(): Recogniser | undefined {
  const { SpeechRecognition, webkitSpeechRecognition }: Speech = fieldsOf(globalThis);
  // The unprefixed name wins when both exist; with neither, the answer is undefined.
  const Recognition = SpeechRecognition ?? webkitSpeechRecognition;
  return Recognition && Object.assign(new Recognition(), { lang: lang('en-US', 'sw-TZ') });
}
