/*
 * Shows the two steps that an owner can take against the whole organization, one card for each.
 * The screen holds no state and sends no requests: each button opens a dialog, and the work is
 * done from there.
 */
import { ArrowRightLeft, Trash2 } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { Card } from '#ui/display/card.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { openDeleteOrgModal } from './delete-dialog.tsx';
import { openTransferOwnershipModal } from './transfer-dialog.tsx';

/**
 * The openers return promises, and void marks that the click does not wait for them. For deletion,
 * the confirmation, the request and the clean-up all follow in openDeleteOrgModal, so a change to
 * those steps belongs there and not in this button.
 */
export function View() {
  return (
    <Screen
      narrow
      title={lang('Danger Zone', 'Eneo la Hatari')}
      description={lang(
        'Only the owner of the organization can take these steps.',
        'Ni mmiliki wa shirika pekee anayeweza kuchukua hatua hizi.',
      )}
    >
      <Card
        icon={ArrowRightLeft}
        title={lang('Transfer ownership', 'Hamisha umiliki')}
        description={lang('Hand the organization to another team member.', 'Kabidhi shirika kwa mwanatimu mwingine.')}
      >
        <Row>
          <Button onClick={() => void openTransferOwnershipModal()}>{lang('Transfer…', 'Hamisha…')}</Button>
        </Row>
      </Card>
      <Card
        icon={Trash2}
        title={lang('Delete organization', 'Futa shirika')}
        description={lang(
          'Deletes all data for good. Download a backup first.',
          'Hufuta data zote kabisa. Pakua nakala kwanza.',
        )}
      >
        <Row>
          <Button variant="danger" onClick={() => void openDeleteOrgModal()}>
            {lang('Delete…', 'Futa…')}
          </Button>
        </Row>
      </Card>
    </Screen>
  );
}
