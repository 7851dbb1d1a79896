/*
 * Takes email addresses by typing or pasting and shows them as removable chips. Text stays local
 * to the input until a separator key, a paste or a blur sends it through the parser into the
 * shared recipient list. The chips read that list, and colour each address by its deliverability
 * verdict, which arrives later from a check that adding starts. Both halves meet only in the
 * shared signals, so recipients added elsewhere show up here too.
 */
import { Check, CircleAlert, CircleHelp, Clock } from 'lucide-preact';
import { useState } from 'preact/hooks';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { usePageGuard } from '#ui/overlay/page-guard.ts';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { parseRecipients, type Recipient } from './recipient-rules.ts';
import { addRecipients, cannotReceive, checksOut, emailRecipients, removeRecipients, verdictOn } from './recipients.ts';
import './recipient-field.css';

const CHIPS_AT_ONCE = 60;

/**
 * The order of the tests matters. A malformed address has no verdict but is already known to be
 * unusable, so it must turn red before the test for a running check. An address whose check failed
 * does have a verdict, so it ends as not checked rather than as checking.
 */
function chipLook(recipient: Recipient) {
  const verdict = verdictOn(recipient);
  if (cannotReceive(recipient))
    return {
      tone: 'danger',
      icon: CircleAlert,
      title: verdict?.reason ?? lang('Cannot receive email', 'Haiwezi kupokea barua pepe'),
    } as const;
  if (verdict?.state === 'deliverable')
    return { tone: 'success', icon: Check, title: lang('Can receive email', 'Inaweza kupokea barua pepe') } as const;
  if (!verdict && checksOut.value > 0) return { icon: Clock, title: lang('Checking…', 'Inakagua…') };
  return { icon: CircleHelp, title: lang('Not checked', 'Haijakaguliwa') };
}

function removeUndeliverableRecipients(): void {
  const count = removeRecipients(cannotReceive);
  toast(
    lang(
      `Removed ${count} address(es) that cannot receive email`,
      `Anwani ${count} zisizoweza kupokea barua pepe zimeondolewa`,
    ),
  );
}

/** A long list shows its latest few, and whichever need attention. */
function Chips() {
  const [most, setMost] = useState(CHIPS_AT_ONCE);
  const all = emailRecipients.value;
  if (all.length === 0) return null;
  const earlier = all.slice(0, -most);
  // With 100 recipients and a limit of 60, the first 40 are the earlier ones. If 3 of those cannot
  // receive, 63 chips show and the button offers 37 more; one press raises the limit to 120 and
  // shows all 100.
  const shown = [...earlier.filter(cannotReceive).slice(0, most), ...all.slice(-most)];
  return (
    <>
      <Row gap="tight" class="recipient-box" id="emailRecipients">
        {shown.length < all.length && (
          <Button size="small" onClick={() => setMost(most + CHIPS_AT_ONCE)}>
            {lang(`${all.length - shown.length} more`, `${all.length - shown.length} zaidi`)}
          </Button>
        )}
        {shown.map((recipient) => (
          <Badge
            key={recipient.email}
            {...chipLook(recipient)}
            onRemove={() => removeRecipients((other) => other === recipient)}
          >
            {recipient.email}
          </Badge>
        ))}
      </Row>
      <Row>
        <span class="muted">{lang(counted(all.length, 'recipient'), `Wapokeaji ${all.length}`)}</span>
        {all.some(cannotReceive) && (
          <Button variant="link" onClick={removeUndeliverableRecipients}>
            {lang('Remove undeliverable', 'Ondoa zisizopokea')}
          </Button>
        )}
        <Button variant="link" onClick={() => removeRecipients(() => true)}>
          {lang('Remove all', 'Ondoa zote')}
        </Button>
      </Row>
    </>
  );
}

function AddressInput() {
  const [typed, setTyped] = useState('');
  usePageGuard(() => typed.trim() !== '');

  function ingestEmailText(text: string) {
    if (text.trim()) addRecipients(parseRecipients(text));
    setTyped('');
  }

  function onKeyDown(event: KeyboardEvent) {
    // Backspace in an empty input takes back the last recipient; with text in it, the key edits as
    // usual.
    if (event.key === 'Backspace' && !typed) emailRecipients.value = emailRecipients.value.slice(0, -1);
    // Tab commits only when something is typed, so that an empty input still lets the focus move
    // on.
    if (!['Enter', ',', ';'].includes(event.key) && !(event.key === 'Tab' && typed.trim())) return;
    event.preventDefault();
    ingestEmailText(typed);
  }

  function onPaste(event: ClipboardEvent) {
    const pasted = event.clipboardData?.getData('text/plain');
    if (!pasted) return;
    event.preventDefault();
    // The line break keeps half-typed text apart from the pasted text, as the parser splits there.
    // With nothing typed it yields a blank piece, which the merge drops.
    ingestEmailText(`${typed}\n${pasted}`);
  }

  return (
    <div onPaste={onPaste}>
      <TextField
        id="emailRecipientInput"
        label={lang('To', 'Kwa')}
        placeholder={lang('Type or paste addresses', 'Andika au bandika anwani')}
        value={typed}
        onChange={setTyped}
        onKeyDown={onKeyDown}
        onBlur={() => ingestEmailText(typed)}
      />
    </div>
  );
}

export function RecipientField() {
  return (
    <Stack gap="small">
      <AddressInput />
      <Chips />
    </Stack>
  );
}
