/*
 * Asks, in a small dialog, whether the contacts of a group go to Trash along with it. The dialog
 * only collects the answer as a promise; the deleting is left to the caller, which must handle
 * undefined as well as the two choices.
 */
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { CancelButton, Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';

/** What becomes of a deleted group's contacts. Without an answer nothing is to be deleted. */
export function askAboutContacts(count: number): Promise<'keep' | 'trash' | undefined> {
  // The value given to close becomes the answer. Autofocus sits on the button that keeps the
  // contacts, so the destructive choice has to be picked on purpose.
  return openDialog<'keep' | 'trash'>((close) => (
    <Dialog
      size="small"
      title={lang(
        `Also delete the ${counted(count, 'contact itself', 'contacts themselves')}?`,
        `Futa pia anwani zenyewe ${count}?`,
      )}
      footer={
        <>
          <CancelButton />
          <Button variant="danger" onClick={() => close('trash')}>
            {lang('Move to Trash', 'Hamishia Tupioni')}
          </Button>
          <Button variant="primary" autofocus onClick={() => close('keep')}>
            {lang('Keep contacts', 'Bakiza anwani')}
          </Button>
        </>
      }
    >
      <p>
        {lang(
          'Either answer removes the group; Cancel removes nothing. Contacts in Trash can be restored for 30 days.',
          'Majibu yote mawili yanaondoa kundi; Ghairi haiondoi chochote. Anwani zilizo Tupioni zinarejesheka kwa siku 30.',
        )}
      </p>
    </Dialog>
  ));
}
