/*
 * Draws a smart document on the company's letterhead and lets the person correct its wording in
 * place. PaperPreview holds the edit switch and passes the draft to Paper, which lays out the
 * masthead, text, signers and seal from the same input that buildSmartInput gives for saving. A
 * gap in square brackets becomes a button, and its answer is written back to the draft's heading
 * and body signals, which redraws the page. The two edit fields work on those same signals, so the
 * text has one home.
 */
import { Pencil } from 'lucide-preact';
import { useState } from 'preact/hooks';
import { vxTaxIdLine } from '#contract/documents/tax-id.ts';
import { administratorEmail, officialEmail, type Signer } from '#contract/filing-pro/business-document.ts';
import { isLetter } from '#contract/filing-pro/document-types.ts';
import { type Letterhead, letterheadOf } from '#contract/filing-pro/letterhead-designs.ts';
import { lang } from '#core/language.ts';
import { teamMembers } from '#features/team/team-members.ts';
import { Button } from '#ui/actions/button.tsx';
import { Text } from '#ui/display/text.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { vxPrompt } from '#ui/overlay/questions.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { companyTitle, HeaderShapes } from '../design-picker.tsx';
import { sealOf } from '../letterhead-settings.ts';
import { currentSettings } from '../signatures.ts';
import { buildSmartInput, type SmartDraft } from './smart-state.ts';

/**
 * The capture group makes split keep the gaps: 'Pay [amount] now' becomes 'Pay ', '[amount]', '
 * now', with gaps at the odd indexes. There is no g flag, so test keeps no position between calls.
 */
const PLACEHOLDER = /(\[[^\]\n]+\])/u;

function Masthead({ letterhead, headerText }: { letterhead: Letterhead; headerText: string }) {
  const { logoUrl, address, phone, email, website, tin } = currentSettings();
  // An email missing from the settings gives way to the administrator's, looked up in an empty
  // list until the team has loaded. Blank entries are filtered out before joining, so they leave
  // no empty line.
  const lines = [
    address,
    phone && `Tel: ${phone}`,
    officialEmail(website, email || administratorEmail(teamMembers.data ?? [])),
    vxTaxIdLine('TIN', tin),
    headerText,
  ];
  return (
    <div class="smart-masthead" style={{ color: letterhead.contactColour, textAlign: letterhead.align }}>
      <svg viewBox="0 0 210 43" preserveAspectRatio="none" aria-hidden="true">
        <HeaderShapes letterhead={letterhead} />
      </svg>
      {logoUrl && <img src={logoUrl} alt="" />}
      <p>
        <strong style={{ color: letterhead.nameColour }}>{companyTitle()}</strong>
        {lines.filter(Boolean).join('\n')}
      </p>
    </div>
  );
}

/**
 * Asks for the value of one gap and puts it wherever the same bracketed text stands, in the
 * heading as well as the body. Cancelling or entering blanks leaves the gap as it was.
 */
async function fillPlaceholder({ heading, body }: SmartDraft, placeholder: string) {
  const value = (await vxPrompt(placeholder.slice(1, -1)))?.trim();
  if (!value) return;
  // The replacement is a function because a plain string would have patterns such as $& expanded
  // instead of inserted as typed.
  for (const text of [heading, body]) text.value = text.value.replaceAll(placeholder, () => value);
}

function Fillable({ draft, text }: { draft: SmartDraft; text: string }) {
  return (
    <>
      {text.split(PLACEHOLDER).map((piece, index) =>
        index % 2 ? (
          <button type="button" class="smart-placeholder" onClick={() => void fillPlaceholder(draft, piece)}>
            {piece}
          </button>
        ) : (
          piece
        ),
      )}
    </>
  );
}

function SignatureCard({ name, title, signatureImage }: Signer) {
  return (
    <p>
      {signatureImage && <img src={signatureImage} alt="" />}
      <strong>{name}</strong>
      {title}
    </p>
  );
}

function Paper({ draft }: { draft: SmartDraft }) {
  // Recipient, meeting and witness are undefined for document types that do not need them, so
  // their blocks drop out below without a further check of the type.
  const {
    documentType = '',
    aiGeneratedHeading = '',
    body,
    recipient,
    meeting,
    signatory,
    witness,
    headerText = '',
    footerText,
  } = buildSmartInput(draft);
  const letterhead = letterheadOf(draft.template.value, currentSettings().brandColor);
  const seal = sealOf(currentSettings());
  // A letter gets a salutation, a closing and 'RE: ' before its heading. A leading 'RE:' in the
  // heading itself is cut first, so 'Re: Loan' shows as 'RE: Loan' and not with the mark twice.
  const letter = isLetter(documentType);
  return (
    <article
      class="smart-paper"
      aria-label={lang('Preview', 'Onyesho')}
      style={{
        color: letterhead.design.bodyFg,
        fontFamily: letterhead.design.fontHint === 'Serif' ? 'serif' : undefined,
      }}
    >
      <Masthead letterhead={letterhead} headerText={headerText} />
      <div class="smart-page">
        {recipient && <p>{recipient.rawBlock}</p>}
        {body ? (
          <>
            {letter && <p>Dear Sir/Madam,</p>}
            <p class="smart-heading" style={{ color: letterhead.accent }}>
              {letter && 'RE: '}
              <Fillable draft={draft} text={aiGeneratedHeading.replace(/^RE:\s*/iu, '')} />
            </p>
            {Boolean(meeting?.directorsPresent?.length) && (
              <p>Directors present: {meeting?.directorsPresent?.join(', ')}</p>
            )}
            <p>
              <Fillable draft={draft} text={body} />
            </p>
            {letter && <p>Yours faithfully,</p>}
            <div class="smart-signers">
              {signatory?.signatories?.map((signer) => (
                <SignatureCard {...signer} />
              ))}
              {seal && <img src={seal} alt={lang('Company seal', 'Muhuri wa kampuni')} />}
              {witness && <SignatureCard {...witness} />}
            </div>
          </>
        ) : (
          <p class="smart-note">{lang('Your document will appear here.', 'Hati yako itaonekana hapa.')}</p>
        )}
        {footerText && <p class="smart-note">{footerText}</p>}
      </div>
    </article>
  );
}

/**
 * The toolbar also stays while editing: if it hung on the body alone, clearing the text would take
 * away the Done button.
 */
export function PaperPreview({ draft }: { draft: SmartDraft }) {
  const [isEditing, setEditing] = useState(false);
  return (
    <Stack gap="small">
      {(draft.body.value || isEditing) && (
        <Row justify="between">
          <Text size="small" tone="neutral">
            {PLACEHOLDER.test(draft.body.value) &&
              lang('Click a marked gap to fill it in.', 'Bonyeza nafasi yenye rangi ili kuijaza.')}
          </Text>
          <Button size="small" icon={Pencil} onClick={() => setEditing(!isEditing)}>
            {isEditing ? lang('Done', 'Tayari') : lang('Edit text', 'Hariri maandishi')}
          </Button>
        </Row>
      )}
      {isEditing && <TextField field={draft.heading} label={lang('Heading', 'Kichwa')} />}
      {isEditing && <TextAreaField rows={10} field={draft.body} label={lang('Document text', 'Maandishi ya hati')} />}
      <Paper draft={draft} />
    </Stack>
  );
}
