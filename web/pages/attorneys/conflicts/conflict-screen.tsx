/*
 * Lays out the conflict check screen: a form that screens a name, phone or TIN, the result of the
 * last run below it, and the history of earlier checks. An answer from the form goes into a signal
 * held by Screening, while a check picked in the history opens in a dialog. Both are shown through
 * Latest, which prefers the copy in the shared conflictChecks list.
 */
import { useSignal } from '@preact/signals';
import { ShieldCheck } from 'lucide-preact';
import type { ConflictCheck } from '#contract/attorneys/firm.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { Card } from '#ui/display/card.tsx';
import { Form, SubmitButton } from '#ui/form/form.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { may } from '../access.ts';
import { EVERY_FIGURE } from '../figures/every-figure.ts';
import { firmFailure } from '../firm-failures.ts';
import { FirmScreen } from '../firm-screen.tsx';
import { ConflictHistory, ConflictResult } from './conflict-history.tsx';
import { conflictChecks } from './conflict-terms.ts';
import { NOTHING_SCREENED, runConflictCheck, ScreeningFields } from './screening.tsx';

/** The list's copy of a check, where there is one, has the latest decision. */
function Latest({ check }: { check: ConflictCheck }) {
  // Finds nothing while the list has not loaded, or when the check is not in it yet.
  const listed = conflictChecks.data?.find(({ conflictCheckId }) => conflictCheckId === check.conflictCheckId);
  // The listed copy is spread last so that its fields win. If there is none, the spread adds
  // nothing and the check shows as it was passed in.
  return <ConflictResult check={{ ...check, ...listed }} />;
}

function showCheck(check: ConflictCheck) {
  void openDialog(() => (
    <Dialog title={lang('Conflict check', 'Ukaguzi wa mgongano')}>
      <Latest check={check} />
    </Dialog>
  ));
}

function Screening() {
  // Undefined until the first run, so no result shows under the form; a later run replaces the
  // earlier check.
  const last = useSignal<ConflictCheck>();
  const form = useForm({
    initial: NOTHING_SCREENED,
    submit: runConflictCheck,
    staysOpen: true,
    onSaved: (check) => (last.value = check),
    failure: firmFailure(),
  });
  const footer = (
    <Row>
      <SubmitButton of={form} icon={ShieldCheck}>
        {lang('Run conflict check', 'Kagua mgongano wa maslahi')}
      </SubmitButton>
    </Row>
  );
  return (
    <>
      <Card>
        <Form form={form} columns={3} footer={footer}>
          <ScreeningFields fields={form.fields} />
        </Form>
      </Card>
      {last.value && <Latest check={last.value} />}
    </>
  );
}

export function View() {
  // Latest and the history both read this list, so it is kept fresh here, above the two of them.
  useFresh(conflictChecks);
  return (
    <FirmScreen
      section="conflict"
      figures={EVERY_FIGURE}
      mainAction={false}
      title={lang('Conflict check', 'Ukaguzi wa mgongano')}
      description={lang(
        'Screen a name, phone or TIN against every client and party before you take on work.',
        'Kagua jina, simu au TIN dhidi ya wateja na wahusika wote kabla ya kupokea kazi.',
      )}
    >
      {may('conflict.write') && <Screening />}
      <ConflictHistory onOpen={showCheck} />
    </FirmScreen>
  );
}
