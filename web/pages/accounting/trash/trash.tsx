import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { DeletedCustomers } from './deleted-customers.tsx';
import { DeletedDocuments } from './deleted-documents.tsx';
import { DeletedPayments } from './deleted-payments.tsx';

/** Each table reads afresh whenever this opens, since the Trash fills through work done elsewhere. */
export function View() {
  return (
    <Screen
      id="tab-trash"
      title={WORDS.trash()}
      description={lang(
        'Deleted documents are kept here so you can put them back.',
        'Hati zilizofutwa huhifadhiwa hapa ili uweze kuzirejesha.',
      )}
    >
      <DeletedDocuments />
      <DeletedPayments />
      <DeletedCustomers />
    </Screen>
  );
}
