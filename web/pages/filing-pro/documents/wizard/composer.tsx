/*
 * Shows the detail-gathering step as a chat: finished sections as summary cards, the current one
 * as an open form, and messages between them. The wizard's sectionIndex drives the layout;
 * confirming a card raises it and Edit on a finished card lowers it. Forms write straight to the
 * wizard's details or signatories, while typed text and quick replies go to tellComposer, which
 * fills the same details. What is typed in a card and what is said in the chat therefore meet in
 * one place.
 */
import { Fragment } from 'preact';
import { useEffect, useRef } from 'preact/hooks';
import type { Signer } from '#contract/filing-pro/business-document.ts';
import { type DetailField, SECTION_GROUPS, type SectionKey } from '#contract/filing-pro/detail-fields.ts';
import { sectionsOf } from '#contract/filing-pro/document-types.ts';
import { lang } from '#core/language.ts';
import { formatQuantity } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Text } from '#ui/display/text.tsx';
import { FieldSet, FormGrid } from '#ui/form/form-layout.tsx';
import { toOptions } from '#ui/form/options/options.ts';
import { SelectField } from '#ui/form/select-field.tsx';
import { SuggestField } from '#ui/form/suggest-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { MessageComposer } from '#widgets/message-thread/message-composer.tsx';
import { TypingDots } from '#widgets/message-thread/typing-dots.tsx';
import { textIn } from '../ai-replies.ts';
import { DetailControl } from '../detail-control.tsx';
import { typeName } from '../document-data.ts';
import { teamPeople } from '../signatures.ts';
import { confirmSection, filledCount, sectionTitle, tellComposer } from './composer-chat.ts';
import { type ComposerMessage, fieldsOfWizard, setDetail, type Wizard } from './wizard-state.ts';
import './composer.css';

const SIGNATORY_COUNTS = Array.from({ length: 10 }, (_, index) => index + 1);
const SIG_TITLE_OPTIONS = [
  'Managing Director',
  'Director',
  'Chairperson',
  'Company Secretary',
  'General Manager',
  'Finance Manager',
  'Proprietor',
];
/**
 * Keyed by detail field. A chip is sent as if the person had typed it, so it takes the same path
 * through the AI and the rules.
 */
const QUICK_REPLIES = {
  accountType: ['Current account', 'Savings account'],
  loanType: ['Business loan'],
  recipientTitle: ['Branch manager'],
};

/**
 * Splitting on the capture group puts bold text at the odd indexes: 'I filled in: **Bank**.'
 * becomes 'I filled in: ', 'Bank', '.'. Other markup in a reply is shown as plain text.
 */
function Bubble({ role, text }: Pick<ComposerMessage, 'role' | 'text'>) {
  const pieces = text.split(/\*\*([^]+?)\*\*/u);
  return (
    <p class="composer-bubble" data-role={role}>
      {pieces.map((piece, index) => (index % 2 ? <strong>{piece}</strong> : piece))}
    </p>
  );
}

/**
 * Details hold both booleans and strings. A value of the wrong kind for its field shows as
 * unticked or empty instead of reaching the control.
 */
function WizardField({ wizard, field }: { wizard: Wizard; field: DetailField }) {
  const value = wizard.details.value[field.key];
  const label = lang(field.label, field.labelSw);
  const set = (next: string | boolean) => setDetail(wizard, field.key, next);
  if (field.type === 'check') return <CheckboxField wide label={label} value={value === true} onChange={set} />;
  return <DetailControl {...field} label={label} value={typeof value === 'string' ? value : ''} onChange={set} />;
}

function SignatoryFields({ wizard: { signatories } }: { wizard: Wizard }) {
  // Remembers signatories beyond the current count for as long as the card stays mounted, without
  // causing a redraw.
  const everyone = useRef<Signer[]>([]);
  function setCount(length: number) {
    // Writes the current entries over the start of the memory and leaves the rest. Going from
    // three signatories to one and back to three thus returns the second and third, along with
    // later edits to the first. Places that were never filled get an empty name.
    everyone.current.splice(0, signatories.value.length, ...signatories.value);
    signatories.value = Array.from({ length }, (_, index) => everyone.current[index] ?? { name: '' });
  }
  // with returns a copy, so the signal sees a new array. The name box passes just the name and
  // title, so a signature image does not stay behind under another name; the title box keeps the
  // whole signer.
  const set = (index: number, signer: Signer) => (signatories.value = signatories.value.with(index, signer));
  return (
    <Stack>
      <SelectField<number>
        label={lang('Number of signatories', 'Idadi ya wasaini')}
        options={SIGNATORY_COUNTS}
        value={signatories.value.length}
        onChange={setCount}
      />
      {signatories.value.map((signer, index) => (
        <FieldSet legend={lang(`Signatory ${index + 1}`, `Msaini ${index + 1}`)}>
          <SuggestField
            required
            label={lang('Full Name', 'Jina Kamili')}
            placeholder="Amina Juma Hassan"
            options={toOptions(teamPeople().map(({ name }) => name))}
            value={signer.name}
            onChange={(name) => set(index, { name, title: signer.title })}
          />
          <SuggestField
            label={lang('Title', 'Cheo')}
            placeholder={lang('Select or type...', 'Chagua au andika...')}
            options={toOptions(SIG_TITLE_OPTIONS)}
            value={signer.title ?? ''}
            onChange={(title) => set(index, { ...signer, title })}
          />
        </FieldSet>
      ))}
    </Stack>
  );
}

/**
 * Signatories have a form of their own because they are a list in wizard.signatories, not single
 * values in details.
 */
function OpenCard({ wizard, section }: { wizard: Wizard; section: SectionKey }) {
  return (
    <Card
      id={`dg-card-${section}`}
      title={sectionTitle(section)}
      footer={<Button onClick={() => confirmSection(wizard, section)}>{lang('Confirm ✓', 'Thibitisha ✓')}</Button>}
    >
      {section === 'signatory' ? (
        <SignatoryFields wizard={wizard} />
      ) : (
        <FormGrid>
          {SECTION_GROUPS[section].fields.map((field) => (
            <WizardField key={field.key} wizard={wizard} field={field} />
          ))}
        </FormGrid>
      )}
    </Card>
  );
}

/** The AI may have filled in an amount with separators, or a day in words. */
function shownValue({ type, label, labelSw }: DetailField, value: string | boolean | undefined) {
  // A ticked box is summed up by its label. An unticked one gives a falsy value, which DoneCard
  // filters out.
  if (type === 'check') return value && lang(label, labelSw);
  const text = textIn(value);
  // Text that cannot be formatted as a date is shown as it stands.
  if (type === 'date') return formatCalendarDate(text) || text;
  // '1,500,000' loses its commas, becomes 1500000 and is formatted. 'about 5' gives NaN and '0'
  // gives 0; both are falsy, so the text itself is shown.
  const amount = type === 'number' && Number(text.replaceAll(',', ''));
  return amount ? formatQuantity(amount) : text;
}

/**
 * Sums up a confirmed section on one line, with blanks left out and a dash when nothing was filled
 * in.
 */
function DoneCard({ wizard, section, onReopen }: { wizard: Wizard; section: SectionKey; onReopen: () => void }) {
  const values =
    section === 'signatory'
      ? wizard.signatories.value.map(({ name }) => name)
      : SECTION_GROUPS[section].fields.map((field) => shownValue(field, wizard.details.value[field.key]));
  const actions = (
    <>
      <Badge tone="success">{lang('Done', 'Tayari')}</Badge>
      <Button size="small" variant="ghost" onClick={onReopen}>
        {WORDS.edit()}
      </Button>
    </>
  );
  return (
    <Card title={sectionTitle(section)} actions={actions}>
      <Text tone="neutral">{values.filter(Boolean).join(' · ') || '—'}</Text>
    </Card>
  );
}

export function Composer({ wizard }: { wizard: Wizard }) {
  const end = useRef<HTMLDivElement>(null);
  const { messages, sectionIndex, details, documentType } = wizard;
  const sections = sectionsOf(documentType.value);
  const asked = new Set(fieldsOfWizard(wizard).map(({ key }) => key));
  // Offers replies just for fields that this document type asks for and that are still empty, so a
  // chip goes away once its field has a value.
  const chips = Object.entries(QUICK_REPLIES).flatMap(([key, replies]) =>
    asked.has(key) && !details.value[key] ? replies : [],
  );
  const name = typeName(documentType.value);
  // Follows the chat as messages arrive. The check for messages keeps a new, empty chat from
  // scrolling when it first appears.
  useEffect(() => {
    if (messages.value.length > 0) end.current?.scrollIntoView({ block: 'nearest' });
  }, [messages.value]);

  // Goes back to an earlier section. Reopening section 1 from section 3 removes the messages
  // stamped 2 and 3 and hides the later cards until they are reached again. Details already
  // entered stay, so those cards come back filled in.
  function reopen(index: number) {
    messages.value = messages.value.filter((message) => message.sectionIndex <= index);
    sectionIndex.value = index;
  }

  // Returns before the AI has answered; progress shows through isThinking instead.
  function send(text: string): boolean {
    void tellComposer(wizard, text);
    return true;
  }

  // The extra undefined after the sections makes a place for messages sent once the last card is
  // confirmed. With three sections and an index of 3, the slice holds three finished cards and one
  // slot with messages alone, where the closing message appears.
  return (
    <Stack id="dg-chat-msgs" gap="small">
      <Bubble
        role="ai"
        text={lang(
          `Let's prepare your **${name}**. Fill in each card, or tell me the details in your own words.`,
          `Tuandae **${name}**. Jaza kila kadi, au nieleze kwa maneno yako.`,
        )}
      />
      {[...sections, undefined].slice(0, sectionIndex.value + 1).map((section, index) => (
        <Fragment key={section}>
          {messages.value
            .filter((message) => message.sectionIndex === index)
            .map((message) => (
              <Bubble {...message} />
            ))}
          {section && index < sectionIndex.value && (
            <DoneCard wizard={wizard} section={section} onReopen={() => reopen(index)} />
          )}
          {section && index === sectionIndex.value && <OpenCard wizard={wizard} section={section} />}
        </Fragment>
      ))}
      {wizard.isThinking.value && <TypingDots>{lang('Reading…', 'Inasoma…')}</TypingDots>}
      <Row id="dg-quick-chips">
        <Badge>{filledCount(wizard)}</Badge>
        {chips.map((chip) => (
          <Button key={chip} size="small" onClick={() => send(chip)}>
            {chip}
          </Button>
        ))}
      </Row>
      <div ref={end}>
        <MessageComposer
          draft={wizard.unsent}
          placeholder={lang('Type the details…', 'Andika maelezo…')}
          onSend={send}
        />
      </div>
    </Stack>
  );
}
