/*
 * Lists the notification templates of a module and gives each one its own form for rewording it.
 * The catalog is loaded for the module, and every template in it becomes a card whose form starts
 * from the wording now in effect. Saving sends just the fields that may be edited, with an empty
 * text for one that equals its default. Restoring deletes the company's wording on the server and
 * refills the form as if none had been written. Each form has one signal for its last outcome, and
 * that decides which notice stands under the fields.
 */
import { useSignal } from '@preact/signals';
import {
  editableFields,
  effectiveWording,
  placeholdersIn,
  type NotificationTemplate,
  type WordingField,
} from '#contract/notifications/catalog.ts';
import { lang } from '#core/language.ts';
import { type Failure, failureText, mapResult } from '#core/requests/request.ts';
import { useResource } from '#core/requests/resource.ts';
import { companyData } from '#core/session/company-data.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { Form } from '#ui/form/form.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { Stack } from '#ui/screen/layout.tsx';

/**
 * The object is built on each call, so `lang` is asked again every time. As a constant outside the
 * function it would be asked just once, at load.
 */
function fieldLabel(field: WordingField): string {
  return {
    emailSubject: lang('Email subject', 'Kichwa cha barua'),
    emailTextBody: WORDS.email(),
    smsBody: 'SMS',
    smsBodyEn: lang('English SMS', 'SMS ya Kiingereza'),
    whatsappBody: 'WhatsApp',
  }[field];
}

/**
 * Gives `failureText` a sentence for each refusal expected here, and a general one to fall back
 * on.
 */
function refusalText(failure: Failure): string {
  const codes = {
    unknown_placeholder: lang(
      'Use only the placeholders listed above.',
      'Tumia sehemu za kujaza zilizoorodheshwa juu pekee.',
    ),
    copy_too_long: lang('The message is too long.', 'Ujumbe ni mrefu mno.'),
    template_not_found: lang('This notification no longer exists.', 'Arifa hii haipo tena.'),
    module_access_denied: lang('You may not change this message.', 'Huna ruhusa ya kubadilisha ujumbe huu.'),
  };
  return failureText(failure, { codes, fallback: lang('The message could not be saved.', 'Ujumbe haujahifadhiwa.') });
}

/**
 * Fills all five fields, even those the template does not let anyone edit. The form uses it for
 * its first values and again after a save or a restore, where the caller swaps `copy` in the
 * template to get the wording it wants.
 */
function wordingOf(template: NotificationTemplate): Record<WordingField, string> {
  const text = (field: WordingField) => effectiveWording(template, field);
  return {
    emailSubject: text('emailSubject'),
    emailTextBody: text('emailTextBody'),
    smsBody: text('smsBody'),
    smsBodyEn: text('smsBodyEn'),
    whatsappBody: text('whatsappBody'),
  };
}

/**
 * Shared by the list and by the record reader of each form, so that both ask for a module in the
 * same way.
 */
const readCatalog = (module: string) =>
  companyData.call('GET /notifications/catalog', { query: { module }, bare: true });

/** Each form keeps to itself, so that saving one does not throw away what was typed in another. */
function WordingForm({ module, template }: { module: string; template: NotificationTemplate }) {
  // Saving and restoring spread or pass the same entry, so both always address this template.
  const entry = { params: { key: template.key }, bare: true } as const;
  const shown = editableFields(template);
  const name = template.name ?? template.key;
  // Undefined means there is nothing to tell. The signal is not part of the form, so resetting the
  // form leaves it alone and each path below has to set it.
  const outcome = useSignal<'saved' | 'not-restored' | undefined>(undefined);

  const form = useForm({
    initial: wordingOf(template),
    record: editedRecord(
      async () => mapResult(await readCatalog(module), ({ templates = [] }) => templates),
      'key',
      template,
      wordingOf,
    ),
    // Answers with the reply itself on success and with a sentence on refusal. The old outcome is
    // cleared first, so that an earlier notice does not stand beside the result of a new attempt.
    async submit(values) {
      outcome.value = undefined;
      // An empty text stands for the default, so that one left as it is follows later changes of it.
      const ownText = (field: WordingField) => (values[field] === template.defaults?.[field] ? '' : values[field]);
      // With a default of “Hello”, a field still reading “Hello” is sent as an empty text, while
      // “Hi” is sent as “Hi”. Fields that are not shown are left out of the body.
      const body = Object.fromEntries(shown.map((field) => [field, ownText(field)]));
      const result = await companyData.call('PUT /notifications/catalog/:key', { ...entry, body });
      return result.ok ? result : refusalText(result);
    },
    staysOpen: true,
    // A form that is dirty at this point is not refilled, because the reset would throw away what
    // it holds.
    onSaved(_reply, copy) {
      // An emptied field goes back to its default.
      if (!form.dirty.value) form.reset(wordingOf({ ...template, copy }));
      // Set even when the form is dirty; the notice below waits until it no longer is.
      outcome.value = 'saved';
    },
  });

  // Nothing is sent until the question is answered with yes. When the request fails, the fields
  // keep what they had.
  async function restore() {
    const question = lang(
      `Restore the default wording of “${name}”? Your own wording will be gone.`,
      `Rudisha maneno ya awali ya “${template.nameSw ?? name}”? Maneno yako mwenyewe yatafutika.`,
    );
    if (!(await vxConfirm(question, { danger: true }))) return;
    const { ok } = await companyData.call('DELETE /notifications/catalog/:key', entry);
    // `template` still carries the wording it was loaded with, so an empty `copy` has to take its
    // place here.
    if (ok) form.reset(wordingOf({ ...template, copy: {} }));
    // Success shows in the fields themselves. Setting undefined also removes a “saved” notice that
    // would no longer fit.
    outcome.value = ok ? undefined : 'not-restored';
  }

  // Taken from the defaults and not from the company's text, so a placeholder that was deleted
  // from the wording is still offered. One called `name` is shown as `{{name}}`, the way it has to
  // be typed.
  const placeholders = placeholdersIn(template.defaults).map((placeholder) => `{{${placeholder}}}`);
  return (
    <Card
      title={lang(name, template.nameSw ?? name)}
      description={placeholders.length > 0 && lang('Placeholders: ', 'Sehemu za kujaza: ') + placeholders.join(' ')}
    >
      <Form
        form={form}
        columns={1}
        actions={<Button onClick={restore}>{lang('Restore default', 'Rudisha chaguo-msingi')}</Button>}
      >
        {shown.map((field) => {
          // A subject is a single line; the bodies may run over several.
          const Input = field === 'emailSubject' ? TextField : TextAreaField;
          return <Input key={field} field={form.fields[field]} label={fieldLabel(field)} />;
        })}
        {outcome.value === 'saved' && !form.dirty.value && (
          <Notice tone="success">
            {lang(
              'Saved. The next notification uses this wording.',
              'Imehifadhiwa. Arifa inayofuata itatumia maneno haya.',
            )}
          </Notice>
        )}
        {outcome.value === 'not-restored' && (
          <Notice tone="danger">{lang('Could not restore the default.', 'Imeshindwa kurudisha chaguo-msingi.')}</Notice>
        )}
      </Form>
    </Card>
  );
}

/** Lets a company reword the messages that a module sends by itself. */
export function NotificationWording({ module }: { module: string }) {
  // Another `module` makes the resource read its catalog anew.
  const catalog = useResource(() => readCatalog(module), [module]);
  return (
    <div data-ncopy={module}>
      <Loaded
        resource={catalog}
        loading={<p class="muted">{lang('Loading notification messages…', 'Inapakia ujumbe wa arifa…')}</p>}
        failed={lang('Could not load notification messages.', 'Imeshindwa kupakia ujumbe wa arifa.')}
      >
        {({ templates = [] }) => (
          <Stack>
            {templates.length === 0 && (
              <EmptyState>{lang('This module sends no notifications.', 'Moduli hii haitumi arifa.')}</EmptyState>
            )}
            {templates.map((template) => (
              <WordingForm key={template.key} module={module} template={template} />
            ))}
          </Stack>
        )}
      </Loaded>
    </div>
  );
}
