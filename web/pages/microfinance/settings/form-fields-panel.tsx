/*
 * Lets a permitted user choose the mode of each field in the client form and the loan application.
 * The settings form holds one record of modes for each of the two, and ModeChoices draws a select
 * for every catalogue entry and writes into that record. Saving puts both records under
 * mfFormFields; resetting stores the defaults by a request of its own.
 */
import { lang } from '#core/language.ts';
import { saveTenantSettings } from '#core/tenant-settings.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { Card } from '#ui/display/card.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import type { Field } from '#ui/form/field.ts';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { Form } from '#ui/form/form.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import type { FieldMode } from '#ui/form/use-control.ts';
import { mfCan } from '../access.ts';
import { fieldModes, type GovernedForm, MF_FORM_FIELD_CATALOG, modesInForce } from '../form-field-modes.ts';
import { notSaved, type PanelProps, useSettingsForm } from './settings-form.ts';

/**
 * One form value holds the modes of a whole form, so a change copies the record and replaces a
 * single key. Assigning only the new key would drop the other choices. A locked field is shown but
 * cannot be changed, and a key with no mode yet shows as optional.
 */
function ModeChoices({ form, field }: { form: GovernedForm; field: Field<Record<string, FieldMode>> }) {
  return MF_FORM_FIELD_CATALOG[form].map(({ key, label, locked }) => (
    <SelectField<FieldMode>
      key={key}
      label={locked ? `${label()} (${lang('always required', 'lazima daima')})` : label()}
      disabled={locked}
      options={fieldModes.options()}
      value={field.value[key] ?? 'optional'}
      onChange={(mode) => (field.value = { ...field.value, [key]: mode })}
    />
  ));
}

export function FormFieldsPanel({ settings }: PanelProps) {
  const form = useSettingsForm(
    settings,
    ({ mfFormFields }) => modesInForce(mfFormFields),
    (mfFormFields) => ({ mfFormFields }),
    lang('Form field settings saved!', 'Mipangilio ya sehemu za fomu imehifadhiwa!'),
  );

  // Storing the defaults does not wait for the form to be submitted: they are sent as soon as the
  // user confirms.
  async function reset() {
    const isReset = await runRequest({
      confirm: {
        message: lang('Reset all fields to defaults?', 'Rejesha sehemu zote kwa chaguo-msingi?'),
        okText: lang('Reset', 'Rejesha'),
      },
      // Called without stored modes, modesInForce gives the defaults.
      request: () => saveTenantSettings({ mfFormFields: modesInForce() }),
      success: lang('Defaults restored.', 'Mipangilio ya awali imerejeshwa.'),
      failure: notSaved(),
    });
    // The form follows only after the request has gone through. Resetting it earlier would show
    // defaults while the old modes were still stored.
    if (isReset) form.reset(modesInForce());
  }

  // This check comes after useSettingsForm because hooks must run in the same order on every
  // render, whatever the permission says.
  if (!mfCan('manage_settings')) {
    return (
      <Notice>
        {lang(
          'Only admin / director / owner can edit these settings.',
          'Ni admin / mkurugenzi / mmiliki pekee wanaoweza kuhariri mipangilio hii.',
        )}
      </Notice>
    );
  }
  return (
    <Card>
      <Form form={form} columns={1} actions={<Button onClick={reset}>{lang('Reset', 'Rejesha')}</Button>}>
        <FieldSet legend={lang('Client form', 'Fomu ya mteja')} columns={3}>
          <ModeChoices form="clientKyc" field={form.fields.clientKyc} />
        </FieldSet>
        <FieldSet legend={lang('Loan application', 'Ombi la mkopo')} columns={3}>
          <ModeChoices form="application" field={form.fields.application} />
        </FieldSet>
      </Form>
    </Card>
  );
}
