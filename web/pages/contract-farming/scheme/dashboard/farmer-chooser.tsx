/*
 * Shows a searchable dialog of farmers and hands back the clicked one through a promise.
 * chooseFarmer passes the dialog's close function down as choose, so one row click both closes the
 * dialog and settles the promise. Rows come from the shared farmers resource, and each harvest
 * badge is worked out from the shared contracts.
 */
import { Plus } from 'lucide-preact';
import type { Farmer } from '#contract/farming/scheme.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import { CancelButton, Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { kept } from '../../oversight/rights.ts';
import { daysToDue, idOfFarmer, phoneOf, recordsByFarmer } from '../farmer-rules.ts';
import { openSchemeForm } from '../forms/open-form.ts';
import { contracts, farmers } from '../scheme-data.ts';

function dueLook(days: number | undefined): BadgeLook | undefined {
  // Tested against undefined because 0 is a real answer: 0 gives 'Due 0d', 5 gives 'Due 5d' and -1
  // gives 'Overdue'. Undefined gives no badge.
  if (days === undefined) return undefined;
  return days < 0
    ? { label: lang('Overdue', 'Imechelewa'), tone: 'danger' }
    : { label: lang(`Due ${days}d`, `Siku ${days}`), tone: 'info' };
}

/** The number and the phone tell namesakes apart. */
const metaOf = (farmer: Farmer) =>
  [idOfFarmer(farmer), formatPhone(phoneOf(farmer)), farmer.region, farmer.crop].filter(Boolean).join(' • ');

function FarmerChooser({ selectedId, choose }: { selectedId: string; choose: (farmer: Farmer) => void }) {
  // Prepared once per render, then asked for each row's contracts.
  const contractsOf = recordsByFarmer(contracts.data ?? []);
  const footer = (
    <>
      <CancelButton>{WORDS.close()}</CancelButton>
      {kept(
        <Button variant="primary" icon={Plus} onClick={() => openSchemeForm('new-farmer')}>
          {lang('Farmer', 'Mkulima')}
        </Button>,
      )}
    </>
  );
  // metaOf feeds both the small text under the name and the search, so a farmer can also be found
  // by number, phone, region or crop.
  return (
    <Dialog title={lang('Choose a Farmer', 'Chagua Mkulima')} footer={footer}>
      <RecordList<Farmer>
        source={farmers}
        rowKey={idOfFarmer}
        search={lang('Type farmer name to search…', 'Andika jina la mkulima…')}
        searchText={(farmer) => [farmer.name, metaOf(farmer)]}
        columns={[
          textColumn(lang('Farmer', 'Mkulima'), (farmer) => farmer.name, { strong: true, detail: metaOf }),
          badgeColumn(lang('Harvest', 'Mavuno'), (farmer) => dueLook(daysToDue(contractsOf(farmer), Date.now()))),
        ]}
        rowKind={(farmer) => idOfFarmer(farmer) === selectedId && 'subtotal'}
        onRowClick={choose}
        empty={lang(
          'No farmers yet. Tap +Farmer to add the first one.',
          'Bado hakuna wakulima. Gusa +Mkulima kuongeza wa kwanza.',
        )}
      />
    </Dialog>
  );
}

/**
 * The id only marks the current row and does not limit the choice. Callers must allow for
 * undefined.
 */
export function chooseFarmer(selectedId = ''): Promise<Farmer | undefined> {
  return openDialog<Farmer>((close) => <FarmerChooser selectedId={selectedId} choose={close} />);
}
