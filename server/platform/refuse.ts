import type { Words } from '#contract/wording.ts';
import { say } from './language.ts';

/** A request that the server declines. Thrown inside a route, it undoes all that the route wrote. */
export class Refusal extends Error {
  readonly status: number;
  readonly error: string;
  readonly words: Words;
  readonly details: object;

  /** Its `message` is in the language of the request. */
  constructor(status: number, error: string, words: Words, details: object = {}) {
    super(say(words));
    this.status = status;
    this.error = error;
    this.words = words;
    this.details = details;
  }
}

/** Ends the request with `{ error, message, ...details }`: `refuse(409, 'code', ['English', 'Kiswahili'])`. */
export function refuse(status: number, error: string, words: Words, details?: object): never {
  throw new Refusal(status, error, words, details);
}
