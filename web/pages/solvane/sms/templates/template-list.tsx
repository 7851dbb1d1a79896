/*
 * Lists the account's own message templates as cards, with ready-made starters below them. Own
 * templates come from the shared `templates` resource; each card can start a campaign, open the
 * edit form or delete the template. A starter exists only in this code until it is added, which
 * posts its wording through the same `create` as the form for a new template. `templateForm`
 * serves both writing and editing, and the presence of a template decides which.
 */
import type { BulkTemplate } from '#contract/solvane/bulk.ts';
import { lang, language } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import type { Action } from '#ui/actions/menu.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Text } from '#ui/display/text.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { Grid, Row } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { bulkData, signed, templates } from '../bulk-data.ts';
import { draft } from '../compose/draft.ts';
import { MessageField } from '../compose/message-field.tsx';
import { segments } from '../compose/message-rules.ts';
import { openCompose } from '../page-actions.ts';
import { BULK_WORDS } from '../words.ts';

/** Six parts of 153 characters. */
const LONGEST_BODY = 918;

/**
 * What the user writes, without the id. A new template and a starter have none yet.
 */
type Wording = Omit<BulkTemplate, 'id'>;

/**
 * Each starter has both languages, and only the one being shown is added. The marks in braces are
 * stored as they stand, so a translation has to keep them intact.
 */
const STARTER_TEMPLATES: Record<'en' | 'sw', Wording>[] = [
  {
    en: { name: 'Thank you', body: 'Dear {jina_kwanza}, thank you for choosing us. You are always welcome.' },
    sw: { name: 'Shukrani', body: 'Ndugu {jina_kwanza}, asante kwa kutuchagua. Karibu tena wakati wowote.' },
  },
  {
    en: {
      name: 'Payment reminder',
      body: 'Dear {jina}, a kind reminder that your payment is due. Please call us with any question.',
    },
    sw: {
      name: 'Kumbusho la malipo',
      body: 'Ndugu {jina}, tunakukumbusha kuwa muda wa malipo yako umefika. Tupigie ukiwa na swali.',
    },
  },
  {
    en: { name: 'Holiday wishes', body: 'Dear {jina_kwanza}, we wish you and your family a peaceful holiday.' },
    sw: {
      name: 'Salamu za sikukuu',
      body: 'Ndugu {jina_kwanza}, tunakutakia wewe na familia yako sikukuu njema yenye amani.',
    },
  },
];

/**
 * A function, so the words are chosen in the language in use when it is called, not when the
 * module loads.
 */
const newTemplate = () => lang('New template', 'Kiolezo kipya');
/**
 * Shared by the form and the starter cards, so both send a new template in the same signed form.
 */
const create = (wording: Wording) => bulkData.call('POST /solvane/bulk/templates', { body: signed(wording) });

/**
 * Without a template both fields are empty strings, which gives a new form defined values to start
 * from.
 */
const wordingOf = (template?: BulkTemplate) => ({ name: template?.name ?? '', body: template?.body ?? '' });

/**
 * Opens the dialog for the given template, or for a new one when called without. The title, the
 * starting values and the request all follow from that one argument.
 */
function templateForm(template?: BulkTemplate): void {
  // The dialog looks after its own result; `void` marks that nobody here waits for it.
  void openFormDialog({
    title: template ? WORDS.edit() : newTemplate(),
    columns: 1,
    initial: wordingOf(template),
    record: editedRecord(templates, 'id', template, wordingOf),
    // Outer spaces go before sending, so " Thank you " is stored as "Thank you". An existing
    // template is patched by its id and a new one is posted.
    submit({ name, body }) {
      const wording = { name: name.trim(), body: body.trim() };
      return template
        ? bulkData.call('PATCH /solvane/bulk/templates/:id', { params: { id: template.id }, body: signed(wording) })
        : create(wording);
    },
    success: BULK_WORDS.saved(),
    body: ({ fields, set }) => (
      <>
        <TextField field={fields.name} label={WORDS.name()} maxLength={80} required />
        <MessageField value={fields.body.value} onChange={(body) => set({ body })} maxLength={LONGEST_BODY} required />
      </>
    ),
  });
}

/**
 * Draws own templates and starters alike, since it needs only a name and a body; what can be done
 * with them comes in through `actions`.
 */
function TemplateCard({ wording: { name, body }, actions }: { wording: Wording; actions: Action[] }) {
  // Counted on the body as written, with the marks in braces still in it. A message with a real
  // name filled in can differ in length, so the parts shown are a guide.
  const { chars, parts } = segments(body);
  return (
    <Card
      title={name}
      description={`${lang(`${chars} characters`, `herufi ${chars}`)} · ${parts} SMS`}
      footer={
        <Row>
          <ActionButtons actions={actions} inline={2} />
        </Row>
      }
    >
      <Text block>{body}</Text>
    </Card>
  );
}

const ownActions = (template: BulkTemplate) => [
  {
    label: lang('Use', 'Tumia'),
    // A name already given to the draft is kept, and the template's name only fills an empty one.
    // The body is passed on in either case.
    run: () => openCompose({ body: template.body, name: draft.value.name || template.name }),
  },
  { label: WORDS.edit(), run: () => templateForm(template) },
  {
    label: WORDS.delete(),
    danger: true,
    // Deleting asks first, with the name in the question, because similar cards stand side by
    // side.
    run: () =>
      runRequest({
        confirm: {
          message: lang(`Delete the template “${template.name}”?`, `Futa kiolezo “${template.name}”?`),
          danger: true,
        },
        request: () => bulkData.call('DELETE /solvane/bulk/templates/:id', { params: { id: template.id } }),
        success: BULK_WORDS.deleted(),
      }),
  },
];

export function View() {
  // The list is shared with other pages, so it is freshened when this screen is shown.
  useFresh(templates);
  return (
    <Screen title={BULK_WORDS.templates()} mainAction={{ label: newTemplate(), run: () => templateForm() }}>
      <Loaded resource={templates}>
        {(own) =>
          own.length > 0 ? (
            <Grid columns={3}>
              {own.map((template) => (
                <TemplateCard key={template.id} wording={template} actions={ownActions(template)} />
              ))}
            </Grid>
          ) : (
            <Card>
              {lang(
                'No templates yet. Write one, or take a starter below.',
                'Bado hakuna violezo. Andika kimoja, au chukua mfano hapa chini.',
              )}
            </Card>
          )
        }
      </Loaded>
      <h2>{lang('Starter templates', 'Mifano ya kuanzia')}</h2>
      <Grid columns={3}>
        {STARTER_TEMPLATES.map((starter) => starter[language.value]).map((wording) => (
          <TemplateCard
            key={wording.name}
            wording={wording}
            actions={[
              {
                label: lang('+ Add to mine', '+ Ongeza kwangu'),
                // The wording is sent as shown on the card, without opening the form. It can be
                // edited afterwards like any own template.
                run: () => runRequest({ request: () => create(wording), success: BULK_WORDS.saved() }),
              },
            ]}
          />
        ))}
      </Grid>
    </Screen>
  );
}
