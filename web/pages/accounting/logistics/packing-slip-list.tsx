/*
 * Shows the packing slips through `ShipmentList`, adding the number of packages as a column and as
 * a fact in the detail dialog.
 */
import { lang } from '#core/language.ts';
import { numberColumn } from '#ui/table/columns.tsx';
import { ShipmentList } from './shipment-list.tsx';

/**
 * The `type` decides which documents are listed and searched, and `createAction` has to match the
 * key of the action in this folder's `navigation`.
 */
export function View() {
  // One wording for both the column's header and the fact, so the two can't drift apart.
  const packages = lang('Packages', 'Vifurushi');
  return (
    <ShipmentList
      type="packing_slip"
      id="tab-packing-slips"
      title={lang('Packing Slips', 'Hati za Ufungashaji')}
      createAction="openNewPackingSlipModal"
      nouns={[lang('packing slip', 'hati ya ufungashaji'), lang('packing slips', 'hati za ufungashaji')]}
      search={lang('Search packing slips…', 'Tafuta hati za ufungashaji…')}
      searchId="psSearchFilter"
      numberHeader={lang('Slip #', 'Namba')}
      dateHeader={lang('Pack Date', 'Tarehe ya Kufungasha')}
      ownColumn={numberColumn(packages, (slip) => slip.packageCount, { align: 'center' })}
      ownFacts={(slip) => [{ label: packages, value: slip.packageCount }]}
      deleting={{
        question: lang('Delete this packing slip?', 'Futa hati hii ya ufungashaji?'),
        success: lang('Packing slip deleted.', 'Hati ya ufungashaji imefutwa.'),
      }}
      empty={lang(
        'No packing slips yet. Create your first packing slip.',
        'Bado hakuna hati za ufungashaji. Tengeneza hati yako ya kwanza.',
      )}
    />
  );
}
