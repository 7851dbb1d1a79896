import type { Failure, FailureWording, Result } from '#core/requests/request.ts';
import { toast } from '../feedback/toast.tsx';
import type { QuestionOptions } from '../overlay/question-box.tsx';
import { ask } from '../overlay/questions.tsx';

interface AskedRequest<Data> extends QuestionOptions {
  question: string;
  /** Filled in beforehand. */
  value?: string | undefined;
  /** An empty answer is sent too. Otherwise it ends the question, as Cancel does. */
  optional?: boolean;
  /** Why this answer cannot be sent. An empty one is checked only here, when there is a check. */
  check?: (answer: string) => string | false | undefined;
  /** Gets the answer without the blanks around it. */
  request: (answer: string) => Promise<Result<Data>>;
  success?: string | ((data: NoInfer<Data>, answer: string) => string);
  /** As for `runRequest`. */
  failure?: FailureWording | ((failure: Failure) => string);
}

/**
 * Asks for one text and sends it. The question stays open, with what was typed and the reason, until that has
 * succeeded, and pressing OK again after a lost reply books nothing twice. Resolves with the sent answer and the reply,
 * or with nothing when cancelled.
 */
export async function askAndSend<Data>({
  question,
  value,
  optional,
  check,
  request,
  success,
  failure,
  ...options
}: AskedRequest<Data>): Promise<{ answer: string; data: Data } | undefined> {
  // Lists offer such questions, and show long before one is asked.
  const { createForm } = await import('../form/use-form.ts');
  let closeQuestion: () => void;
  let sent: { answer: string; data: Data } | undefined;
  const form = createForm<{ answer: string }, Data>({
    initial: { answer: '' },
    validate: ({ answer }) => check?.(answer),
    async submit({ answer }) {
      const result = await request(answer);
      return !result.ok && typeof failure === 'function' ? failure(result) : result;
    },
    ...(failure && typeof failure !== 'function' && { failure }),
    onSaved(data, { answer }) {
      sent = { answer, data };
      closeQuestion();
      if (success) toast(typeof success === 'string' ? success : success(data, answer));
    },
  });

  const work = {
    busy: form.busy,
    message: form.message,
    start(typed: string, close: () => void) {
      const answer = typed.trim();
      if (!answer && !optional && !check) return close();
      closeQuestion = close;
      form.set({ answer });
      return void form.submit();
    },
  };
  await ask({ ...options, kind: 'prompt', message: question, defaultValue: value ?? '', work });
  return sent;
}
