/*
 * Holds the screen behind a dialog while saves are under way, and answers how the wait ended. The
 * member's choice and the end of the saves race each other, and whichever settles first gives the
 * answer. The dialog starts without buttons and offers them only once the wait has grown long.
 */
import { useEffect, useState } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { savesEnd } from '#core/saves/underway.ts';
import { Button } from '#ui/actions/button.tsx';
import { Spinner } from '#ui/feedback/spinner.tsx';
import { mountDialog, useDialog } from '#ui/overlay/open-dialog.tsx';

const PATIENCE_MS = 10_000;

function SavingWait({ leave }: { leave: () => void }) {
  const { dismiss } = useDialog();
  const [isLong, setIsLong] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setIsLong(true), PATIENCE_MS);
    // Clears the timer when the saves end early, so that it does not fire for a dialog that is
    // gone.
    return () => clearTimeout(timer);
  }, []);

  return (
    <div class="dialog-frame dialog-centre">
      <div class="dialog-backdrop" />
      <div class="dialog dialog-small" role="alertdialog" aria-modal="true" aria-labelledby="saving-wait" tabIndex={-1}>
        <div class="dialog-body question-body">
          <h2 id="saving-wait">
            <Spinner /> {lang('Saving…', 'Inahifadhi…')}
          </h2>
          {isLong && (
            <p class="question-message">
              {lang(
                'This is taking long. If you leave now, it may not be saved.',
                'Inachukua muda mrefu. Ukiondoka sasa, huenda isihifadhiwe.',
              )}
            </p>
          )}
        </div>
        {isLong && (
          <div class="dialog-footer">
            <Button onClick={dismiss}>{lang('Stay', 'Baki hapa')}</Button>
            <Button variant="danger" onClick={leave}>
              {lang('Leave anyway', 'Ondoka hata hivyo')}
            </Button>
          </div>
        )}
      </div>
    </div>
  );
}

/** Shows "Saving…" until the last reply. A save that failed keeps the page, which then says why. */
export async function waitForSaves(): Promise<'saved' | 'failed' | 'leave' | 'stay'> {
  const wait = mountDialog<'leave'>((close) => <SavingWait leave={() => close('leave')} />, 'question');
  // An outcome without a value, as after a dismissal, counts as 'stay'.
  const choice = wait.outcome.then((chosen) => chosen ?? 'stay');
  const end = savesEnd().then((isSaved) => (isSaved ? 'saved' : 'failed'));
  // If the saves end after four seconds, the buttons have not appeared yet and the answer is
  // 'saved' or 'failed'.
  const outcome = await Promise.race([choice, end]);
  // Needed when the saves end first, since the dialog is still up then. The race is already
  // decided, so what closing does to the choice no longer matters.
  wait.close();
  return outcome;
}
