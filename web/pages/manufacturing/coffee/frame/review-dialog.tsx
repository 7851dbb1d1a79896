/*
 * Opens a dialog in which a record is approved, returned or rejected, with one form behind all
 * three rulings. The form's own submit button approves; the two footer buttons set another ruling
 * first and then submit the same form. The ruling is held in a ref that both the sending and the
 * success steps read, so it must not change while a submit is under way.
 */
import { useSignal } from '@preact/signals';
import type { ComponentChildren } from 'preact';
import { useRef } from 'preact/hooks';
import { lang } from '#core/language.ts';
import type { Result } from '#core/requests/request.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { type Fact, Facts } from '#ui/display/facts.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { FormDialog } from '#ui/form/form-dialog.tsx';
import { TextAreaField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import type { OptionalItems } from '#ui/present.ts';
import { HEADS } from './terms.ts';

type Ruling = 'approved' | 'returned' | 'rejected';

interface Review {
  title: string;
  facts: OptionalItems<Fact>;
  /** Above the remarks. */
  fields?: ComponentChildren;
  /** A text is its failure. */
  send: (ruling: Ruling, remarks: string) => Promise<Result | string>;
  success: Record<Ruling, string>;
  /** Once it is decided and the dialog has closed. */
  onDecided?: (ruling: Ruling) => unknown;
}

function ReviewDialog({ title, facts, fields, send, success, onDecided, close }: Review & { close: () => void }) {
  // Starts as approved because the form's main button submits without setting a ruling.
  const ruling = useRef<Ruling>('approved');
  const form = useForm({
    initial: { remarks: '' },
    choice: ruling,
    submit: ({ remarks }) => send(ruling.current, remarks.trim()),
    // Runs after a successful send. The dialog closes before the toast and onDecided, so whatever
    // onDecided opens does not land beneath it.
    onSaved() {
      close();
      toast(success[ruling.current]);
      onDecided?.(ruling.current);
    },
  });
  const remarksBox = useRef<HTMLTextAreaElement>(null);
  const problem = useSignal('');
  // Sends a return or a rejection. Remarks of spaces alone count as missing: the problem is shown,
  // the box gets the focus and nothing is sent.
  async function refuse(as: Ruling) {
    const hasRemarks = Boolean(form.values.remarks.trim());
    problem.value = hasRemarks
      ? ''
      : lang('Please add a remark to return or reject.', 'Tafadhali ongeza maelezo kurudisha au kukataa.');
    if (!hasRemarks) return remarksBox.current?.focus();
    ruling.current = as;
    await form.submit();
    // Has to wait for the submit, since onSaved still reads the ruling. If the send failed the
    // dialog is still open, and without this reset the approve button would repeat the refusal.
    ruling.current = 'approved';
  }
  const refusals = (
    <>
      <Button variant="danger" disabled={form.busy.value} onClick={() => refuse('rejected')}>
        {WORDS.reject()}
      </Button>
      <Button disabled={form.busy.value} onClick={() => refuse('returned')}>
        {lang('Return', 'Rudisha')}
      </Button>
    </>
  );
  return (
    <FormDialog form={form} title={title} columns={1} submitLabel={WORDS.approve()} footer={refusals}>
      <Facts facts={facts} />
      {fields}
      <TextAreaField
        rows={2}
        label={HEADS.remarks()}
        field={form.fields.remarks}
        inputRef={remarksBox}
        error={!form.values.remarks.trim() && problem.value}
      />
    </FormDialog>
  );
}

/** Approve, return or reject. The last two need a remark. */
export function openReview(review: Review): void {
  // The promise is dropped on purpose, as the outcome reaches the caller through onDecided.
  void openDialog((close) => <ReviewDialog {...review} close={close} />);
}
