/*
 * Lets a person make or edit the signature of one mailbox in a dialog with a live preview.
 * openSignatureBuilder reads the stored signatures, those of other mailboxes and the templates,
 * then opens Builder with them. Builder keeps one form whose values feed the fields, the
 * disclaimer and the preview, and closes with an Ending that says what happened. After a copy the
 * dialog is opened afresh, so that the copied signature can be edited at once.
 */
import { WandSparkles } from 'lucide-preact';
import { useEffect, useMemo, useState } from 'preact/hooks';
import {
  type Signature,
  SIGNATURE_TEMPLATES,
  type SignatureKind,
  type SignatureTemplate,
  wrapSigDisclaimer,
} from '#contract/mail/signature.ts';
import { lang } from '#core/language.ts';
import { sanitizeDraftHtml } from '#core/outside-text/sanitise-mail.ts';
import { mapResult } from '#core/requests/request.ts';
import { saveOnce } from '#core/saves/save.ts';
import { Button } from '#ui/actions/button.tsx';
import { Menu } from '#ui/actions/menu.tsx';
import { WORDS } from '#ui/common-words.ts';
import { SafeHtml } from '#ui/display/safe-html.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { ColourField } from '#ui/form/colour/colour-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { type Fields, fieldsOf } from '#ui/form/field.ts';
import { FormDialog } from '#ui/form/form-dialog.tsx';
import { FormGrid } from '#ui/form/form-layout.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { confirmDiscard } from '#ui/overlay/unsaved-guard.ts';
import { Grid, Stack } from '#ui/screen/layout.tsx';
import { Segmented } from '#ui/screen/tabs.tsx';
import { senderNameFor } from '../accounts/profiles.ts';
import { openSheet, worded } from '../frame/sheets.ts';
import { setError, setNotice } from '../session/banner.ts';
import { friendlyError } from '../session/error-texts.ts';
import { mailCall } from '../session/mail-call.ts';
import { isInApp } from '../session/mail-session.ts';
import { builderValues, type BuilderValues, builtSignature, designOf, signatureWord } from './signature-design.ts';
import { PictureKind, PlainKind, TemplateKind } from './signature-kinds.tsx';
import { loadSignatures, mailboxSignature } from './signature-list.ts';
import './signature-builder.css';

/**
 * Lets a burst of changes settle, so that typing does not send a request for every key.
 */
const PREVIEW_AFTER_MS = 80;

/**
 * Both endings mean that something was stored, but only 'copied' opens the builder again. Closing
 * without either gives no ending.
 */
type Ending = 'saved' | 'copied';

/**
 * Shared by every opening of the builder and filled once the server has sent a list that is not
 * empty. Until then the built-in SIGNATURE_TEMPLATES are shown.
 */
let catalogue: SignatureTemplate[] | undefined;

/** The server renders a template. Only its latest answer counts, and a failure keeps the last one. */
function Preview({ values, mailbox, stored }: { values: BuilderValues; mailbox: string; stored: string }) {
  // Starts from the stored markup, so an existing template signature is visible before the first
  // answer arrives.
  const [rendered, setRendered] = useState(stored);
  const { kind, plainHtml, imageHtml, disclaimer, colors } = values;
  useEffect(() => {
    // Text and picture signatures are put together in the browser below, so only a template needs
    // the server.
    if (kind !== 'html') return undefined;
    // Belongs to this run of the effect alone. The cleanup turns it off, so an answer to older
    // values that arrives late is ignored.
    let isLatest = true;
    async function render() {
      const result = await mailCall('POST /mail/signatures/preview', {
        body: { kind: 'html', ...designOf(values, mailbox) },
      });
      if (isLatest && result.ok && result.data.html) setRendered(result.data.html);
    }
    // With changes at 0 and 50 ms the first timer is cancelled and a single request leaves at
    // about 130 ms.
    const timer = setTimeout(() => void render(), PREVIEW_AFTER_MS);
    // Both steps are needed: clearing the timer stops a request not yet sent, and the flag
    // discards the answer to one already under way.
    return () => {
      isLatest = false;
      clearTimeout(timer);
    };
  }, [values]);
  const html =
    kind === 'html'
      ? rendered
      : wrapSigDisclaimer(kind === 'image' ? imageHtml : plainHtml, disclaimer, colors.disclaimer);
  return (
    <Stack gap="tight">
      <span class="muted">{lang('Preview', 'Mwonekano')}</span>
      <SafeHtml id="sigPreview" class="sig-preview" html={html} sanitise={sanitizeDraftHtml} />
    </Stack>
  );
}

function DisclaimerFields({ fields, mailbox }: { fields: Fields<BuilderValues>; mailbox: string }) {
  const [problem, setProblem] = useState('');
  // Made once for each mount, so the colour fields stay the same objects from one render to the
  // next.
  const colours = useMemo(() => fieldsOf(fields.colors), []);
  async function write() {
    const { company, fullName } = fields.person.value;
    // Remembered so that words typed while the request runs are not overwritten: the answer is
    // used only if the field still holds this text.
    const before = fields.disclaimer.value;
    // Picks the current language through lang itself, then narrows it to one of the two locale
    // codes.
    const locale = lang('en', 'sw') === 'sw' ? 'sw' : 'en';
    const result = await mailCall('POST /mail/signatures/disclaimer', {
      body: { locale, company, senderName: fullName || senderNameFor(mailbox) },
    });
    // Any success clears the earlier problem, even when the text that came back is not used.
    setProblem(result.ok ? '' : friendlyError(result));
    if (result.ok && result.data.text && fields.disclaimer.value === before) fields.disclaimer.value = result.data.text;
  }
  const writer = (
    <Button id="sigAiDisclaimer" variant="link" size="small" icon={WandSparkles} onClick={write}>
      {lang('Write one for me', 'Niandikie')}
    </Button>
  );
  return (
    <>
      <TextAreaField
        id="sigDisclaimer"
        label={lang('Disclaimer', 'Kanusho')}
        labelAction={writer}
        error={problem}
        field={fields.disclaimer}
      />
      {fields.disclaimer.value && (
        <ColourField label={lang('Disclaimer colour', 'Rangi ya kanusho')} field={colours.disclaimer} />
      )}
    </>
  );
}

interface BuilderProps {
  mailbox: string;
  current: Signature | undefined;
  reusable: Signature[];
  close: (ending: Ending) => void;
}

/**
 * Unwraps the reply to the bare list that editedRecord reads the current signature from; a reply
 * without a list counts as empty.
 */
const readSignatures = async () =>
  mapResult(await mailCall('GET /mail/signatures'), ({ signatures = [] }) => signatures);

function Builder({ mailbox, current, reusable, close }: BuilderProps) {
  const [problem, setProblem] = useState('');
  // Used both for the starting values and for the record read again, so the two are built in the
  // same way. Without a stored signature it gives the values of a new one.
  const valuesOf = (stored?: Signature) => builderValues(mailbox, senderNameFor(mailbox), stored);
  const form = useForm({
    initial: valuesOf(current),
    record: editedRecord(readSignatures, 'id', current, valuesOf),
    // The current signature decides between the two kinds of save: with one the request is marked
    // as an update, without one it creates.
    submit: (values) =>
      worded(mailCall('POST /mail/signatures', { body: builtSignature(values, mailbox, current), updates: !!current })),
    onSaved: () => close('saved'),
  });
  const { fields, values } = form;
  const kinds: { value: SignatureKind; label: string }[] = [
    { value: 'plain', label: lang('Text', 'Maandishi') },
    { value: 'html', label: lang('Template', 'Kiolezo') },
    { value: 'image', label: lang('Picture', 'Picha') },
  ];

  async function copy(fromId: string) {
    // A copy closes this dialog and loses its unsaved changes, so a changed form needs consent
    // first. Refusing leaves everything as it was.
    if (form.dirty.value && !(await confirmDiscard())) return;
    const result = await saveOnce(() =>
      mailCall('POST /mail/signatures/reuse', { body: { fromId, toMailbox: mailbox } }),
    );
    // On failure the dialog stays open with its values, and the reason appears above the fields.
    if (result.ok) close('copied');
    else setProblem(friendlyError(result));
  }
  // Signatures of different mailboxes may share a name, so the mailbox stands beside it; an empty
  // part is left out along with its dot.
  const copies = reusable.map(({ id, name, mailboxEmail }) => ({
    label: [name, mailboxEmail].filter(Boolean).join(' · '),
    run: () => copy(id),
  }));
  // False when there is nothing to copy, which leaves the menu out of the dialog.
  const reuse = copies.length > 0 && (
    <Menu size="small" label={lang('Copy from another mailbox', 'Nakili kutoka sanduku jingine')} actions={copies} />
  );

  return (
    <FormDialog form={form} size="wide" columns={1} title={signatureWord()} description={mailbox} actions={reuse}>
      {problem && <Notice tone="danger">{problem}</Notice>}
      <Grid align="start" gap="large">
        <Stack>
          <Segmented label={WORDS.type()} options={kinds} value={values.kind} onChange={(kind) => form.set({ kind })} />
          {values.kind === 'plain' && <PlainKind fields={fields} />}
          {values.kind === 'html' && <TemplateKind fields={fields} templates={catalogue ?? SIGNATURE_TEMPLATES} />}
          {values.kind === 'image' && <PictureKind fields={fields} />}
          <DisclaimerFields fields={fields} mailbox={mailbox} />
        </Stack>
        <Stack>
          <Preview values={values} mailbox={mailbox} stored={current?.kind === 'html' ? current.html : ''} />
          <FormGrid columns={1}>
            <TextField
              id="sigName"
              label={lang('Signature name', 'Jina la sahihi')}
              maxLength={80}
              field={fields.name}
            />
            <CheckboxField
              id="sigDefault"
              label={lang('Use by default', 'Tumia kwa kawaida')}
              field={fields.isDefault}
            />
          </FormGrid>
        </Stack>
      </Grid>
    </FormDialog>
  );
}

/** Stays shut while the list is unread: a blank builder would save a second signature over the mailbox's own. */
export async function openSignatureBuilder(mailbox: string): Promise<void> {
  // The reads run together. The templates are asked for only while no catalogue is held, which
  // leaves undefined in the third place.
  const read = await forDialog(
    Promise.all([
      loadSignatures(),
      mailCall('GET /mail/signatures', { query: { reuseFor: mailbox } }),
      catalogue ? undefined : mailCall('GET /mail/signature-templates'),
    ]),
  );
  // The person may have left the app while the reads ran, and then no dialog may open.
  if (!read || !isInApp.peek()) return;
  const [isLoaded, others, templates] = read;
  if (!isLoaded) return setError('signatures_unread');
  // A failed or empty answer is not kept, so the next opening asks again.
  if (templates?.ok && templates.data.templates?.length) catalogue = templates.data.templates;
  // The current signature is looked up only now, after loadSignatures has finished. A failed read
  // of the other mailboxes merely leaves nothing to copy and does not stop the editing.
  const start = { mailbox, current: mailboxSignature(mailbox), reusable: (others.ok && others.data.signatures) || [] };
  const ending = await openSheet<Ending>((close) => <Builder {...start} close={close} />);
  if (ending) setNotice(lang('Signature saved.', 'Sahihi imehifadhiwa.'));
  // Starts over with new reads instead of reusing the old start values, which were taken before
  // the copy existed.
  if (ending === 'copied') await openSignatureBuilder(mailbox);
}
