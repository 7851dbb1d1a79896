/*
 * Leaves a form with a draft and opens it again, first with changes and then with the starting
 * values put back. `openForm` builds a new form each time, so whatever carries over comes from the
 * draft.
 */
import { expect, test, vi } from 'vitest';
import { succeed } from '#core/requests/request.ts';
import { openFakePage } from '#core/session/testing/fake-page.ts';
import { editedSettings } from './edited-record.ts';
import { keepForm } from './form-draft.tsx';
import { createForm } from './use-form.ts';

const initial = { name: '', branch: 'Ilala', files: [] as File[] };

function openForm() {
  const form = createForm({
    initial,
    record: editedSettings(
      async () => succeed({ ...initial, name: 'Asha Juma' }),
      initial,
      (stored) => stored,
    ),
    submit: () => ({ ok: true as const, data: null, status: 200 }),
  });
  return { form, ...keepForm(form, 'client') };
}

test('a form comes back as it was left, also where a box was emptied, but without its files', async () => {
  openFakePage();
  vi.stubGlobal('document', { documentElement: { dataset: { access: 'signed-in' } } });

  const { form, stop } = openForm();
  form.set({ name: 'Asha', branch: '', files: [new File(['x'], 'id.png')] });
  stop();
  const next = openForm();
  expect(next.form.values).toEqual({ name: 'Asha', branch: '', files: [] });
  // Somebody else has changed the record since.
  expect(await next.form.submit()).toBeUndefined();
  // The draft also kept the name from before the typing, '', so the stored 'Asha Juma' shows up as
  // somebody else's change.
  expect(next.form.others.value).toMatchObject({ name: { value: 'Asha Juma' } });

  // Back at the starting values nothing counts as typed, so no draft is left.
  next.form.set({ name: '', branch: 'Ilala' });
  next.stop();
  expect(openForm().isRestored).toBe(false);
});
