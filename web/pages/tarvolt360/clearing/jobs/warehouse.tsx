/*
 * Lists the cargo in the warehouse with its gate and release status, under four counts. One shared
 * source, worked out from packages and clearing jobs together, feeds both the count cards and the
 * table, so the two agree. A row may stand for a package or for a job that has no package record,
 * and the row key and the click handler both allow for that.
 */
import { lang } from '#core/language.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { statusLook } from '../../register/display.ts';
import { newAction, openRecord } from '../../register/openers.ts';
import { Kpis } from '../../register/panels.tsx';
import { fromRecords, rowsOf } from '../../register/records.ts';
import { statusColumn } from '../../register/register-list.tsx';
import { TRADE } from '../../register/trade-words.ts';
import { type WarehouseItem, warehouseItems } from './job-rules.ts';

/**
 * Both types are named because the function reads both; a type left out of the list would be read
 * without being declared as a source.
 */
const items = fromRecords(['clearing_package', 'clearing_job'], () =>
  warehouseItems(rowsOf('clearing_package'), rowsOf('clearing_job')),
);

/**
 * Reads items.data afresh on each draw. A row opens its package if it has one, and otherwise its
 * job.
 */
export function View() {
  // Gives undefined and not 0 while there is no data, so a card does not claim an empty warehouse
  // too early. The patterns with ^ and $ match one exact status, while /released|delivered/ also
  // matches a longer status that contains either word. Keep the patterns free of the g flag, which
  // would make test remember its position from one item to the next.
  const count = (status: RegExp) => items.data?.filter((item) => status.test(item.status)).length;
  // The row key falls back from the package to the job and then to the cargo reference, so it is
  // unique only as long as a job gives one row without a package. Receipt number and bin are
  // joined after empty ones are dropped, so a lone bin shows without a stray slash.
  return (
    <Screen
      title={lang('Warehouse receipts, gate and release', 'Mapokezi, lango na utoaji ghalani')}
      mainAction={newAction('clearingPackage', lang('Package', 'Mzigo'))}
    >
      <Kpis
        cards={[
          { label: lang('Cargo units', 'Mizigo'), value: items.data?.length },
          { label: lang('In warehouse', 'Iliyo ghalani'), value: count(/^in_warehouse$/) },
          { label: lang('Released', 'Iliyotolewa'), value: count(/released|delivered/), tone: 'success' },
          { label: lang('Held', 'Iliyozuiwa'), value: count(/^held$/), tone: 'warning' },
        ]}
      />
      <RecordList<WarehouseItem>
        source={items}
        rowKey={(item) => item.packageId ?? item.job?.clearingJobId ?? item.ref}
        onRowClick={({ packageId, job }) =>
          packageId ? openRecord('clearing_package', packageId) : openRecord('clearing_job', job?.clearingJobId ?? '')
        }
        search={lang('Search container, BL/AWB, client…', 'Tafuta kontena, BL/AWB, mteja…')}
        searchText={({ containerNumber, job }) => [containerNumber, job?.blNumber, job?.awbNumber, job?.portPoint]}
        empty={lang('No packages or containers received yet.', 'Bado hakuna mizigo wala makontena.')}
        columns={[
          textColumn(lang('Cargo ref', 'Namba ya mzigo'), (item) => item.ref, {
            strong: true,
            detail: (item) => item.containerNumber,
          }),
          textColumn(TRADE.job(), (item) => item.job?.jobNumber),
          textColumn(TRADE.client(), (item) => item.job?.clientName, { phone: 'double' }),
          badgeColumn(lang('Gate', 'Lango'), (item) => statusLook(item.gateStatus)),
          textColumn(
            lang('Warehouse / bin', 'Ghala / sehemu'),
            (item) => [item.warehouseReceiptNumber, item.binLocation].filter(Boolean).join(' / '),
            { phone: 'double' },
          ),
          statusColumn(),
        ]}
      />
    </Screen>
  );
}
