/*
 * Leads through three steps, audience, message and review, in one dialog and then sends the draft.
 * One form state, held by the dialog, serves all the steps, so a step can unmount without losing
 * what was entered. The sender line is worked out on each render and decides which templates are
 * loaded. A move forward is held back while something hinders it, a move back is not. Sending
 * closes the dialog with `true`.
 */
import type { ComponentType } from 'preact';
import { useState } from 'preact/hooks';
import { isAdministrator } from '#contract/auth/role-access.ts';
import { peopleOf, phoneOf } from '#contract/messaging/audience.ts';
import { countSmsChannels } from '#contract/phone-number.ts';
import { counted, inWords } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { actor } from '#core/session/session-store.ts';
import { audienceGroups } from '#features/audience/audience-groups.ts';
import { AudiencePicker } from '#features/audience/audience-picker.tsx';
import { PhoneSearch } from '#features/audience/phone-search.tsx';
import { AdministratorSetsUp } from '#features/team/administrator-sets-up.tsx';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { draftIsKept, FormDraft } from '#ui/form/form-draft.tsx';
import { FormGrid } from '#ui/form/form-layout.tsx';
import { FormMessage, SubmitButton } from '#ui/form/form.tsx';
import { mayClose } from '#ui/form/save-hold.ts';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { type FormState, useForm } from '#ui/form/use-form.ts';
import { CancelButton, Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog, useCloseGuard } from '#ui/overlay/open-dialog.tsx';
import { useUnsavedGuard } from '#ui/overlay/unsaved-guard.ts';
import { Stack } from '#ui/screen/layout.tsx';
import { Stepper } from '#ui/screen/stepper.tsx';
import { Segmented } from '#ui/screen/tabs.tsx';
import { lineOptions, senderLines, useTemplates } from '../sender-lines.ts';
import { optInLabel } from '../sending.ts';
import { createDraftSender, type WhatsAppDraft } from './send-draft.ts';
import { blankKey, isMergeToken, messageProblem, waFilledPreview } from './template-blanks.ts';
import { TemplateForm } from './template-form.tsx';

interface WhatsAppComposerOptions {
  phone?: string;
  /** Shown while no number is connected. It calls `onConnected` once one is. */
  Connect: ComponentType<{ onConnected: () => void }>;
}

interface StepProps {
  form: FormState<WhatsAppDraft, string>;
  /** The chosen sender, else the first. */
  line: string;
}

/**
 * The first placeholder of the body, the only blank that a picked person's first name fills.
 */
const FIRST_BLANK = blankKey({ kind: 'body', number: 1 });
/**
 * These three are reset together, as media and blanks mean nothing without the template they were
 * entered for.
 */
const NO_TEMPLATE = { template: null, media: null, blanks: {} };

/**
 * Counts from the loaded groups, not from the draft, which holds only their keys. Until the groups
 * arrive it works from an empty list.
 */
const peopleCount = (keys: string[]) => countSmsChannels(peopleOf(audienceGroups.data ?? [], keys).map(phoneOf)).total;
const peopleText = (keys: string[]) =>
  lang(counted(peopleCount(keys), 'person', 'people'), `watu ${peopleCount(keys)}`);

/**
 * Returns the first problem found, or an empty string when there is none. It takes `line`
 * separately because the draft's own `phoneNumberId` stays empty while the default sender is in
 * use.
 */
function audienceProblem({ audience, phone, groupKeys }: WhatsAppDraft, line: string): string {
  if (!line) return lang('Connect a WhatsApp number first', 'Unganisha namba ya WhatsApp kwanza');
  if (audience === 'one') return phone.trim() ? '' : lang('Enter a phone number', 'Weka namba ya simu');
  return groupKeys.length > 0 ? '' : lang('Choose at least one audience group', 'Chagua angalau kundi moja');
}

/**
 * `firstName` in the draft records the name that was last filled in for the user. A first blank
 * equal to it counts as filled in automatically and may be replaced or cleared; any other text
 * counts as typed and is kept.
 */
function AudienceStep({ form, line, Connect }: StepProps & Pick<WhatsAppComposerOptions, 'Connect'>) {
  const { fields } = form;
  const { audience, blanks, groupKeys, firstName: greeted } = form.values;

  /** Whoever was picked is no longer meant, so nobody else is greeted by that name. */
  const withoutGreeting = () => ({
    firstName: '',
    blanks: { ...blanks, [FIRST_BLANK]: blanks[FIRST_BLANK] === greeted ? '' : (blanks[FIRST_BLANK] ?? '') },
  });

  // Groups can only get a template, so the mode is forced: the switch between template and reply
  // is shown for one number only. The greeting goes too, since one person's name does not suit a
  // group.
  function setAudience(next: WhatsAppDraft['audience']) {
    // Merge tokens stand for details of group members, so they are taken out when the audience
    // becomes one number. A blank removed here is shown as empty, because its input reads a
    // missing key as an empty string.
    const typedOnly = Object.fromEntries(Object.entries(blanks).filter(([, value]) => !isMergeToken(value)));
    form.set(
      next === 'groups'
        ? { audience: next, mode: 'template', ...withoutGreeting() }
        : { audience: next, blanks: typedOnly },
    );
  }

  // Fills in the number and greets by first name unless the user has typed something else. After
  // "Jane Doe" the first blank holds "Jane"; picking "John Roe" next turns it into "John", but a
  // typed "friend" would stay.
  function pickPerson(phone: string, fullName: string) {
    // Splitting on runs of white space copes with double spaces, and an empty name gives an empty
    // first name.
    const [firstName = ''] = fullName.trim().split(/\s+/);
    const typed = blanks[FIRST_BLANK] === greeted ? '' : blanks[FIRST_BLANK];
    form.set({ phone, firstName, blanks: { ...blanks, [FIRST_BLANK]: typed || firstName } });
  }

  // Typing in the phone field clears the greeting, because the number may now belong to somebody
  // else. Changing the sender drops the template, its media and its blanks, as templates are
  // loaded for one number. `firstName` survives that change, so the next template chosen can still
  // greet the person. Once a number is connected, `senderLines` is invalidated so that it can be
  // offered here.
  return (
    <>
      <Loaded resource={senderLines}>
        {(lines) => (
          <>
            <SelectField
              wide
              label={lang('From', 'Kutoka')}
              placeholder={lang('No WhatsApp number connected', 'Hakuna namba ya WhatsApp iliyounganishwa')}
              options={lineOptions()}
              value={line}
              onChange={(phoneNumberId: string) => form.set({ phoneNumberId, ...NO_TEMPLATE })}
            />
            {lines.length === 0 &&
              (isAdministrator(actor.value) ? (
                <Connect onConnected={senderLines.invalidate} />
              ) : (
                <AdministratorSetsUp />
              ))}
          </>
        )}
      </Loaded>
      <Segmented
        label={lang('Audience', 'Walengwa')}
        value={audience}
        onChange={setAudience}
        options={[
          { value: 'one', label: lang('One number', 'Namba moja') },
          { value: 'groups', label: lang('Groups', 'Makundi') },
        ]}
      />
      {audience === 'one' ? (
        <>
          <PhoneSearch onPick={pickPerson} />
          <TextField
            wide
            type="tel"
            field={fields.phone}
            onChange={() => form.set(withoutGreeting())}
            label={lang('Phone number', 'Namba ya simu')}
          />
        </>
      ) : (
        <AudiencePicker
          groups={audienceGroups}
          field={fields.groupKeys}
          empty={lang('No contact groups yet', 'Bado hakuna makundi ya anwani')}
          noMatch={lang('No group matches', 'Hakuna kundi linalolingana')}
          summary={peopleCount(groupKeys) > 0 && peopleText(groupKeys)}
        />
      )}
    </>
  );
}

/**
 * Choosing a template replaces every blank and the media, so nothing entered for the former one is
 * carried over. Only the first name of a picked person is put back, and only when the message goes
 * to one number.
 */
function MessageStep({ form, templates }: Pick<StepProps, 'form'> & { templates: ReturnType<typeof useTemplates> }) {
  const { audience, mode, firstName } = form.values;
  return (
    <>
      {audience === 'one' && (
        <Segmented
          label={lang('Kind of message', 'Aina ya ujumbe')}
          value={mode}
          onChange={(next) => form.set({ mode: next })}
          options={[
            { value: 'template', label: lang('Template', 'Kiolezo') },
            { value: 'text', label: lang('Reply', 'Jibu') },
          ]}
        />
      )}
      {mode === 'text' ? (
        <TextAreaField
          field={form.fields.text}
          rows={5}
          label={lang('Message', 'Ujumbe')}
          hint={lang(
            'Only for someone who wrote to you in the last 24 hours.',
            'Kwa aliyekuandikia ndani ya saa 24 zilizopita pekee.',
          )}
        />
      ) : (
        <TemplateForm
          templates={templates}
          fields={form.fields}
          onChoose={(template) =>
            form.set({ template, media: null, blanks: { [FIRST_BLANK]: audience === 'one' ? firstName : '' } })
          }
        />
      )}
    </>
  );
}

function ReviewStep({ form, line }: StepProps) {
  const { audience, phone, groupKeys, mode, text, template, blanks } = form.values;
  // Two groups with 30 people between them read "Makundi 2 · watu 30" in Swahili.
  const groups = `${lang(counted(groupKeys.length, 'group'), `Makundi ${groupKeys.length}`)} · ${peopleText(groupKeys)}`;
  const [what, message] =
    mode === 'template' && template
      ? [inWords(template.name), waFilledPreview(template, blanks)]
      : [lang('Reply', 'Jibu'), text.trim()];
  // Without a matching line this is undefined, which `join` turns into an empty line instead of
  // the word "undefined". The empty string in the list below sets the message apart from the
  // details above it.
  const from = lineOptions().find(({ value }) => value === line)?.label;
  return (
    <>
      <div class="message-preview">
        {[from, audience === 'groups' ? groups : phone.trim(), what, '', message].join('\n')}
      </div>
      {audience === 'groups' && (
        <CheckboxField
          wide
          field={form.fields.requireOptIn}
          label={optInLabel()}
          hint={lang(
            'Messages to groups go out between 09:00 and 18:00.',
            'Jumbe za makundi hutumwa kati ya 09:00 na 18:00.',
          )}
        />
      )}
    </>
  );
}

function WhatsAppComposer({ phone = '', Connect, close }: WhatsAppComposerOptions & { close: (sent: true) => void }) {
  const [step, setStep] = useState(0);
  // `useState` calls `createDraftSender` on the first render and keeps the function it returns. A
  // second attempt after a failure thus goes through the same sender as the first; calling it on
  // each render would lose that.
  const [sendDraft] = useState(createDraftSender);
  const [problem, setProblem] = useState('');
  // The sender chosen by the user, else the first in the list, else an empty string. The default
  // is not written to the draft, so it appears by itself once the lines have loaded.
  const lineOf = ({ phoneNumberId }: WhatsAppDraft) => phoneNumberId || (lineOptions()[0]?.value ?? '');
  const form = useForm<WhatsAppDraft, string>({
    initial: {
      phoneNumberId: '',
      audience: 'one',
      phone,
      firstName: '',
      groupKeys: [],
      requireOptIn: true,
      mode: 'template',
      text: '',
      ...NO_TEMPLATE,
    },
    // The draft may still hold an empty `phoneNumberId`, so the line in effect is put in at the
    // moment of sending.
    submit: (draft) => sendDraft({ ...draft, phoneNumberId: lineOf(draft) }),
    onSaved(words) {
      close(true);
      toast(words);
    },
  });
  const line = lineOf(form.values);
  // Loaded here and not in the message step, so that the templates outlast a move between steps.
  const templates = useTemplates(line);
  useFresh(senderLines);
  useFresh(audienceGroups);
  useCloseGuard(() => mayClose(form));
  useUnsavedGuard(() => form.dirty.value, draftIsKept());

  // Worked out anew on each render. A problem with the audience comes first at any step; the
  // message is looked at only on its own step, so nobody is told on the first step of text they
  // have not reached.
  const hindrance = audienceProblem(form.values, line) || (step === 1 && messageProblem(form.values));

  // Only a move forward is checked. From step 1 to step 0 the test `0 > 1` fails, so the old
  // problem is cleared and the step changes. With a hindrance, a move to step 2 shows it and stays
  // on step 1.
  function goTo(next: number) {
    const found = next > step && hindrance;
    setProblem(found || '');
    if (!found) setStep(next);
  }

  const isLast = step === 2;
  const footer = (
    <>
      {step === 0 ? (
        <CancelButton />
      ) : (
        <Button disabled={form.busy.value} onClick={() => goTo(step - 1)}>
          {WORDS.back()}
        </Button>
      )}
      <SubmitButton of={form}>{isLast ? WORDS.send() : lang('Next', 'Endelea')}</SubmitButton>
    </>
  );
  // The dialog has one submit action: it moves on during the first two steps and sends on the
  // last. The notice appears only while the stored problem is still the present hindrance, so it
  // vanishes as soon as the user puts the matter right, without another press of the button. The
  // kept draft is named after the phone that the composer was opened with, so composers opened for
  // different numbers do not share one.
  return (
    <Dialog
      title={lang('WhatsApp message', 'Ujumbe wa WhatsApp')}
      footer={footer}
      onSubmit={() => (isLast ? form.submit() : goTo(step + 1))}
    >
      <Stack>
        <FormDraft form={form} name={`whatsapp-message:${phone}`} />
        <Stepper
          current={step}
          onSelect={goTo}
          steps={[lang('Audience', 'Walengwa'), lang('Message', 'Ujumbe'), lang('Review', 'Hakiki')]}
        />
        <FormGrid>
          {step === 0 && <AudienceStep form={form} line={line} Connect={Connect} />}
          {step === 1 && <MessageStep form={form} templates={templates} />}
          {isLast && <ReviewStep form={form} line={line} />}
        </FormGrid>
        {problem && problem === hindrance && <Notice tone="danger">{problem}</Notice>}
        {isLast && <FormMessage form={form} />}
      </Stack>
    </Dialog>
  );
}

/** A WhatsApp message to one number or to groups, in three steps. Resolves with whether it was sent. */
export async function openWhatsAppComposer(options: WhatsAppComposerOptions): Promise<boolean> {
  // A dialog closed without sending yields no value, which becomes `false` here.
  return (await openDialog<true>((close) => <WhatsAppComposer {...options} close={close} />)) ?? false;
}
