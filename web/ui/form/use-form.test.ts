/*
 * Checks when a finished save warns that it lacks changes made while it was under way. Each case
 * makes its change from inside `submit`, after the values to send were taken.
 */
import { expect, test, vi } from 'vitest';
import { succeed } from '#core/requests/request.ts';
import { createForm, type FormState } from './use-form.ts';

vi.mock('../feedback/toast.tsx', () => ({ toast: vi.fn(), addToToast: vi.fn() }));

interface Payment {
  amount: number;
  rate: number;
}

// The second case ends on the 25 that was sent, so nothing is lacking. In the last, `prefill` also
// updates what the form expects, so 2600 is no correction by the person.
test.each<[string, (form: FormState<Payment>) => void, boolean, boolean?]>([
  ['what is corrected while it saves', (form) => form.set({ amount: 40 }), true],
  ['what is corrected and put back', ({ fields }) => [40, 25].forEach((sum) => (fields.amount.value = sum)), false],
  ['what stays on screen to be saved next', (form) => form.set({ amount: 40 }), false, true],
  ['what the form fills in itself', (form) => form.prefill({ rate: 2600 }), false],
])('a save says that it lacks %s: %#', async (_name, change, warns, staysOpen) => {
  const onSaved = vi.fn();
  const form = createForm<Payment, undefined>({
    initial: { amount: 0, rate: 1 },
    async submit() {
      change(form);
      return succeed(undefined);
    },
    onSaved,
    staysOpen: Boolean(staysOpen),
  });
  form.set({ amount: 25 });
  await form.submit();
  const warning = warns ? expect.stringContaining('without the changes') : undefined;
  // The values are those that were sent: amount 25 and rate 1, even where the screen now shows 40
  // or 2600.
  expect(onSaved).toHaveBeenCalledExactlyOnceWith(undefined, { amount: 25, rate: 1 }, warning);
});
