import { failureText, type Failure, type FailureWording, type Result } from '#core/requests/request.ts';
import { saveOnce } from '#core/saves/save.ts';
import { toast } from '../feedback/toast.tsx';
import type { QuestionOptions } from '../overlay/question-box.tsx';
import { vxConfirm } from '../overlay/questions.tsx';

export interface RequestSteps<Data> {
  /** Asked first: a question, or a question with the dialog's options. An empty one is not asked. */
  confirm?: string | (QuestionOptions & { message: string });
  request: () => Promise<Result<Data>>;
  /** Empty where the outcome has been told already. */
  success?: string | ((data: Data) => string);
  /** As for `failureText`; a function words the whole message. */
  failure?: FailureWording | ((failure: Failure) => string);
  /** The resources that a success outdates. */
  reload?: { invalidate(): void } | readonly { invalidate(): void }[];
}

/** Confirm, send, toast the success or the failure, reload. True when the request succeeded. */
export async function runRequest<Data>({
  confirm,
  request,
  success,
  failure,
  reload = [],
}: RequestSteps<Data>): Promise<boolean> {
  const question = typeof confirm === 'string' ? { message: confirm } : confirm;
  if (question?.message && !(await vxConfirm(question.message, question))) return false;

  const result = await saveOnce(request);
  if (!result.ok) {
    toast(typeof failure === 'function' ? failure(result) : failureText(result, failure), 'error');
    return false;
  }
  const told = typeof success === 'function' ? success(result.data) : success;
  if (told) toast(told);
  for (const resource of [reload].flat()) resource.invalidate();
  return true;
}
