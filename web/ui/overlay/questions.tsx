import { askWithin } from '#core/saves/save.ts';
import { mountDialog } from './open-dialog.tsx';
import { QuestionBox, type Question, type QuestionOptions } from './question-box.tsx';

const pending = new Map<string, Promise<string | undefined>>();
let queue: Promise<unknown> = Promise.resolve();

/** Resolves with the text of the box ("" when there is none), or undefined when cancelled. */
export function ask(question: Question): Promise<string | undefined> {
  const key = [question.kind, question.message, question.title ?? ''].join('\0');
  const waiting = pending.get(key);
  // After a double click on Delete, only the first caller may act.
  if (waiting) return question.kind === 'alert' ? waiting : Promise.resolve(undefined);

  const show = () => mountDialog<string>((close) => <QuestionBox question={question} close={close} />, 'question');
  const answer = queue.then(() => show().outcome).finally(() => pending.delete(key));
  pending.set(key, answer);
  queue = answer.catch(() => undefined);
  return answer;
}

export async function vxAlert(message: unknown, options?: QuestionOptions): Promise<void> {
  await ask({ ...options, kind: 'alert', message: String(message) });
}

export async function vxConfirm(message: unknown, options?: QuestionOptions): Promise<boolean> {
  const question = { ...options, kind: 'confirm', message: String(message) } as const;
  return (await askWithin(question.message, () => ask(question))) !== undefined;
}

/** For a question whose two buttons each go on: true for the first one, and undefined when the person backed out. */
export async function askWhich(message: string, options: QuestionOptions): Promise<boolean | undefined> {
  const question = { ...options, kind: 'confirm', message, otherwise: 'other' } as const;
  const answer = await askWithin(message, () => ask(question));
  return answer === undefined ? undefined : answer !== question.otherwise;
}

/** Resolves with the text exactly as typed, or null when cancelled. */
export async function vxPrompt(message: unknown, defaultValue = '', options?: QuestionOptions): Promise<string | null> {
  return (await ask({ ...options, kind: 'prompt', message: String(message), defaultValue })) ?? null;
}

Object.assign(globalThis, { vxAlert, vxConfirm, vxPrompt });
