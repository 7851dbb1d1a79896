/*
 * Runs a conflict check on a name, phone or TIN, with fields that can be placed in more than one
 * form. IntakeScreening gives the new case form such a check: its own small form sends the
 * request, and the answer is written to the field passed in. That field decides whether a verdict
 * shows, and an effect empties it when the screened values no longer match a check that did not
 * block.
 */
import { ShieldCheck } from 'lucide-preact';
import { useEffect, useRef } from 'preact/hooks';
import type { Screened } from '#contract/attorneys/client-requests.ts';
import type { ConflictCheck } from '#contract/attorneys/firm.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import type { Field, Fields } from '#ui/form/field.ts';
import { FieldSet, FormGrid } from '#ui/form/form-layout.tsx';
import { FormMessage } from '#ui/form/form.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { Row } from '#ui/screen/layout.tsx';
import { firm } from '../firm-data.ts';
import { conflictBlockedText, firmFailure } from '../firm-failures.ts';
import { textsToSend } from '../form-values.ts';
import { ConflictMatches } from './conflict-matches.tsx';
import { resultLook, resultOf } from './conflict-terms.ts';

/**
 * All three texts are required here, so a form can start from empty ones; what was left blank is
 * sorted out at sending.
 */
type Typed = Required<Screened>;

export const NOTHING_SCREENED: Typed = { name: '', phone: '', tin: '' };

/** Answers a text when there is nothing to screen. */
export function runConflictCheck(typed: Typed) {
  // Blank texts are left out of the body, so its keys tell what was typed: a phone alone gives one
  // key and is sent, three blanks give none and end in the text below.
  const body = textsToSend(typed);
  if (Object.keys(body).length === 0)
    return lang('Enter a name, phone, or TIN to screen.', 'Weka jina, simu au TIN ya kukagua.');
  return firm.call('POST /attorneys/conflict-checks', { body });
}

export function ScreeningFields({ fields }: { fields: Fields<Typed> }) {
  return (
    <>
      <TextField field={fields.name} label={lang('Name to screen', 'Jina la kukagua')} />
      <TextField type="tel" field={fields.phone} label={WORDS.phone()} />
      <TextField field={fields.tin} label="TIN" />
    </>
  );
}

/** Scrolls into view, since a phone's keyboard and the form's buttons may hide it. */
function IntakeVerdict({ check }: { check: ConflictCheck }) {
  const verdict = useRef<HTMLDivElement>(null);
  // With "nearest" the page moves no further than needed. The effect depends on the check because
  // a second run can reuse the same element, which would then not scroll again.
  useEffect(() => verdict.current?.scrollIntoView({ block: 'nearest' }), [check]);
  const texts = {
    blocked: conflictBlockedText(),
    potential: lang(
      'Potential conflict — the case will open in conflict review.',
      'Huenda kuna mgongano wa maslahi — shauri litafunguliwa likiwa chini ya ukaguzi.',
    ),
    clear: lang('Clear — safe to open the case.', 'Hakuna mgongano — ni salama kufungua shauri.'),
  };
  return (
    <div ref={verdict}>
      <Notice tone={resultLook(check).tone}>{texts[resultOf(check)]}</Notice>
      <ConflictMatches check={check} />
    </div>
  );
}

/** The conflict gate of the new case form. The check is kept in a field of that form, and so ends with it. */
export function IntakeScreening({ field }: { field: Field<ConflictCheck | undefined> }) {
  const form = useForm({
    initial: NOTHING_SCREENED,
    submit: runConflictCheck,
    staysOpen: true,
    onSaved: (check) => (field.value = check),
    failure: firmFailure(),
  });
  // A clearance is for what was screened, and goes with the next edit of that. A block stands until another check.
  const isOutdated = !form.saved.value && field.value !== undefined && resultOf(field.value) !== 'blocked';
  // After a clear or potential answer, editing the phone makes isOutdated true; the field is
  // emptied and the verdict goes. The emptied field makes isOutdated false again, so the effect
  // then rests.
  useEffect(() => {
    if (isOutdated) field.value = undefined;
  }, [isOutdated]);
  // HTML does not allow one form element inside another, so these fields stand in a field set and
  // the button calls submit itself.
  return (
    <FieldSet legend={lang('Conflict check', 'Ukaguzi wa mgongano')} columns={1}>
      <FormGrid columns={3}>
        <ScreeningFields fields={form.fields} />
      </FormGrid>
      <Row>
        <Button icon={ShieldCheck} onClick={form.submit}>
          {lang('Run conflict check', 'Kagua mgongano wa maslahi')}
        </Button>
      </Row>
      <FormMessage form={form} />
      {field.value && <IntakeVerdict check={field.value} />}
    </FieldSet>
  );
}
