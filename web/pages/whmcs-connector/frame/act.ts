import type { Failure, Result } from '#core/requests/request.ts';
import { saveOnce } from '#core/saves/save.ts';
import { humanizeApiError } from '#features/hosting-billing/api-error.ts';
import { askAndSend } from '#ui/actions/ask-and-send.ts';
import { toast } from '#ui/feedback/toast.tsx';
import type { QuestionOptions } from '#ui/overlay/question-box.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';

const WAITING_MS = 120_000;
const READING_MS = 6000;

interface Outcome {
  text: string;
  isWarning: boolean;
}

interface Steps<Data> {
  /** Names the operation and its object. While it runs, the same is not started from anywhere else. */
  key?: string;
  ask?: QuestionOptions & { message: string; detail?: string | false };
  /** An optional text that the question asks for. */
  asksFor?: { label: string; placeholder: string } | false;
  running?: string;
  request: (answer: string) => Promise<Result<Data>>;
  done?: (data: Data) => string | Outcome;
  /** Stands before a colon and the reason. */
  failed: string;
}

const inFlight = new Set<string | undefined>();

export function tell(outcome: string | Outcome): void {
  const { text, isWarning } = typeof outcome === 'string' ? { text: outcome, isWarning: false } : outcome;
  toast(text, isWarning ? 'warning' : 'success', { duration: READING_MS });
}

export const warn = (text: string) => tell({ text, isWarning: true });

/** Asks, says that the billing system is at work, and tells the outcome. Resolves with the reply of a success. */
export async function act<Data>(steps: Steps<Data>): Promise<Data | undefined> {
  const { key, ask, asksFor, running, request, done, failed } = steps;
  const question = [ask?.message, ask?.detail, asksFor && asksFor.label].filter(Boolean).join('\n\n');
  const wording = (failure: Failure) => `${failed}: ${humanizeApiError(failure)}`;
  if (asksFor) {
    const sent = await askAndSend({ ...ask, ...asksFor, question, optional: true, request, failure: wording });
    if (sent && done) tell(done(sent.data));
    return sent?.data;
  }
  if (ask && !(await vxConfirm(question, ask))) return undefined;
  if (key && inFlight.has(key)) return undefined;
  inFlight.add(key);
  if (running) toast(running, 'info', { duration: WAITING_MS });
  const result = await saveOnce(() => request(''));
  inFlight.delete(key);

  if (!result.ok) toast(wording(result), 'error');
  else if (done) tell(done(result.data));
  return result.ok ? result.data : undefined;
}
