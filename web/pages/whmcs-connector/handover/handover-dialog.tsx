/*
 * Shows the dialog in which staff gather a client's logins and copy a message that hands them
 * over. `Logins` edits the facts on one side; `Messages` builds its text from the same facts on
 * the other, so a change in a field shows in the message at once. Both get their signals from one
 * state made at opening. An edited message is kept for its kind together with the facts it was
 * typed against, and copying checks the text once more before reporting the outcome.
 */
import { useSignal } from '@preact/signals';
import { useRef } from 'preact/hooks';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { writeClipboard } from '#ui/actions/copy-text.ts';
import { FieldSet, FormGrid } from '#ui/form/form-layout.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Grid, Row, Stack } from '#ui/screen/layout.tsx';
import { Tabs } from '#ui/screen/tabs.tsx';
import { tell, warn } from '../frame/act.ts';
import { characterCount, domainLabel, NewPasswordField } from '../frame/fields.tsx';
import { serviceIdOf, serviceName } from '../frame/rules.ts';
import { createHandover, type HandoverClient, type HandoverState, type MessageKind } from './handover-state.ts';
import {
  buildHandoverMessage,
  buildMailAppsMessage,
  buildMailMessage,
  type Handover,
  withLogins,
  withoutPasswordLines,
} from './messages.ts';

/**
 * One builder for each MessageKind. They take the facts alone, so an unedited message can be built
 * afresh on each render.
 */
const BUILDERS = { hosting: buildHandoverMessage, mail: buildMailMessage, apps: buildMailAppsMessage };

/**
 * The labels of the fields also name the gaps in `mailGaps`, so that a hint points at a field by
 * the words the user sees on it.
 */
const mailLabels = () => ({
  portalUser: lang('Admin email', 'Barua pepe ya msimamizi'),
  mailLoginUrl: lang('Mail login link', 'Kiungo cha kuingia Mail'),
  androidUrl: lang('Android download link', 'Kiungo cha Android'),
  windowsUrl: lang('Windows download link', 'Kiungo cha Windows'),
});
/**
 * `as const` keeps the literal keys, so that each can index the facts, the fields and the labels
 * with type checking.
 */
const MAIL_LINKS = ['mailLoginUrl', 'androidUrl', 'windowsUrl'] as const;

/**
 * Lists the facts still empty that the mail messages use. With `portalUser` and `androidUrl` empty
 * it reads 'Missing: Admin email, Android download link'; with nothing empty it gives an empty
 * text and not a bare 'Missing:'.
 */
function mailGaps(facts: Handover): string {
  const gaps = (['portalUser', ...MAIL_LINKS] as const)
    .filter((key) => !facts[key])
    .map((key) => mailLabels()[key])
    .join(', ');
  return gaps && `${lang('Missing', 'Inakosekana')}: ${gaps}`;
}

/**
 * Shows one kind of message at a time. Edits live in the shared state and not here, so they
 * outlast a change of tab.
 */
function Messages({ facts, edited, unsetLogins }: HandoverState) {
  const shown = useSignal<MessageKind>('hosting');
  const box = useRef<HTMLTextAreaElement>(null);
  const kind = shown.value;
  const edit = edited.value[kind];
  // An unedited message follows the facts entirely. An edited one keeps its wording, and
  // `withLogins` brings its passwords up to date by comparing the facts saved with the edit to the
  // current ones. That is why every keystroke stores both the text and the facts: the saved facts
  // must be those the text was last shown with.
  const text = edit ? withLogins(edit, facts.value) : BUILDERS[kind](facts.value);
  const isApps = kind === 'apps';

  async function copy() {
    // The WhatsApp/SMS text goes through `withoutPasswordLines` even after an edit, since someone
    // may have typed a password into it. If that box was emptied, a newly built message is copied
    // instead; the other kinds stay empty and end in the warning below.
    const copied = isApps ? withoutPasswordLines(text || buildMailAppsMessage(facts.value)) : text;
    if (!copied.trim()) return warn(lang('Nothing to copy yet.', 'Bado hakuna cha kunakili.'));
    const isCopied = await writeClipboard(copied);
    // Looks at the text that was copied and not at the box, so a password on a line that was taken
    // out raises no warning. With two names the result reads 'cPanel and the client area', and
    // with none it is empty.
    const unset = unsetLogins(copied).join(lang(' and ', ' na '));
    // The message is on the clipboard already; the warning only tells that a password in it may
    // not work. It must come before the plain success, which would otherwise hide it.
    if (isCopied && unset)
      return warn(
        lang(
          `Message copied, but its password for ${unset} was neither fetched nor set, so it may open nothing.`,
          `Ujumbe umenakiliwa, lakini nenosiri lake la ${unset} halikuletwa wala kuwekwa, hivyo huenda lisifungue.`,
        ),
      );
    if (isCopied)
      return tell(
        isApps
          ? lang(
              'Mail apps WhatsApp/SMS message copied — apps first, browser login last, no password.',
              'Ujumbe wa WhatsApp/SMS umenakiliwa, bila nenosiri.',
            )
          : lang('Message copied.', 'Ujumbe umenakiliwa.'),
      );
    box.current?.select();
    return warn(
      lang(
        'Clipboard blocked — the message is selected, press Ctrl+C.',
        'Imeshindwa kunakili — ujumbe umechaguliwa, bonyeza Ctrl+C.',
      ),
    );
  }

  // 'Discard edits' empties the edits of all three kinds, not just the one on show, and each text
  // is then built from the facts again.
  return (
    <Stack>
      <Tabs<MessageKind>
        label={lang('Message', 'Ujumbe')}
        value={kind}
        onChange={(next) => (shown.value = next)}
        options={[
          { value: 'hosting', label: lang('Hosting', 'Hosting') },
          { value: 'mail', label: lang('Mail apps', 'Programu za Mail') },
          { value: 'apps', label: 'WhatsApp/SMS' },
        ]}
      />
      <TextAreaField
        aria-label={lang('Message', 'Ujumbe')}
        inputRef={box}
        rows={20}
        value={text}
        onChange={(typed) => (edited.value = { ...edited.value, [kind]: { text: typed, facts: facts.value } })}
        hint={dotted(
          characterCount(text),
          isApps &&
            lang(
              'WhatsApp/SMS: apps first, browser login last — no password, Mail signs in with OTP',
              'WhatsApp/SMS: bila nenosiri, Mail inaingia kwa OTP',
            ),
          kind !== 'hosting' && mailGaps(facts.value),
        )}
      />
      <Row>
        <Button variant="primary" onClick={copy}>
          {lang('Copy message', 'Nakili ujumbe')}
        </Button>
        <Button onClick={() => (edited.value = {})}>{lang('Discard edits', 'Ondoa marekebisho')}</Button>
      </Row>
    </Stack>
  );
}

/**
 * The fields on which the messages are built. Choosing another service goes through `state.pick`,
 * which also drops the edited messages, as they were written for the service before.
 */
function Logins(state: HandoverState) {
  const { fields, picked, services } = state;
  const link = lang('Login link', 'Kiungo cha kuingia');
  // The cPanel buttons act on the picked service and are disabled while none is picked; the client
  // area belongs to the client, so its buttons need no service. `fetchPanelPassword` is wrapped so
  // that it is called without the click event.
  return (
    <FormGrid>
      <SelectField<string>
        label={lang('Service', 'Huduma')}
        value={picked.value}
        onChange={state.pick}
        options={services.map((service) => ({
          value: serviceIdOf(service),
          label: dotted(service.domain, serviceName(service)),
        }))}
      />
      <TextField field={fields.domain} label={domainLabel()} />
      <FieldSet legend="cPanel">
        <TextField field={fields.panelUrl} label={link} />
        <TextField field={fields.panelUser} label={lang('Username', 'Jina la mtumiaji')} />
        <NewPasswordField field={fields.panelPassword} label={lang('cPanel password', 'Nenosiri la cPanel')} />
        <Row align="end">
          <Button size="small" disabled={!picked.value} onClick={() => state.fetchPanelPassword()}>
            {lang('Fetch', 'Leta')}
          </Button>
          <Button size="small" disabled={!picked.value} onClick={state.resetPanelPassword}>
            {lang('Reset on server', 'Badilisha kwenye seva')}
          </Button>
        </Row>
        <TextField field={fields.webmailUrl} label="Webmail" />
        <TextField field={fields.sampleEmail} label={lang('Sample mailbox', 'Anwani ya mfano')} />
      </FieldSet>
      <FieldSet legend={lang('Client area', 'Eneo la mteja')}>
        <TextField field={fields.portalUrl} label={link} />
        <TextField field={fields.portalUser} label={mailLabels().portalUser} />
        <NewPasswordField field={fields.portalPassword} label={lang('Client password', 'Nenosiri la mteja')} />
        <Row align="end">
          <Button size="small" onClick={state.fetchPortalPassword}>
            {lang('Fetch', 'Leta')}
          </Button>
          <Button size="small" onClick={state.setPortalPassword}>
            {lang("Set as client's WHMCS password", 'Weka kama nenosiri la WHMCS')}
          </Button>
        </Row>
      </FieldSet>
      <FieldSet legend={lang('Mail apps', 'Programu za Mail')} columns={1}>
        {MAIL_LINKS.map((key) => (
          <TextField key={key} field={fields[key]} label={mailLabels()[key]} />
        ))}
      </FieldSet>
    </FormGrid>
  );
}

export function openHandover(client: HandoverClient) {
  // Made once, outside the function that renders. Inside it, each render would start over with new
  // signals and lose what was typed.
  const state = createHandover(client);
  return openDialog(() => (
    <Dialog
      id="handoverModal"
      size="wide"
      title={lang('Hosting handover', 'Makabidhiano ya hosting')}
      description={client.email}
    >
      <Grid align="start" gap="large">
        <Logins {...state} />
        <Messages {...state} />
      </Grid>
    </Dialog>
  ));
}
