/*
 * Draws the two duty reports as tables, with the arithmetic left to landedCostRows and
 * dutyReconRows. Each table names the record types it depends on and gives a function that reads
 * them through rowsOf and builds the rows. A click on a row opens the job or the declaration
 * behind it.
 */
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { WORDS } from '#ui/common-words.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import { amountColumn, badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { DerivedList } from '../../register/derived-list.tsx';
import { statusLook } from '../../register/display.ts';
import { openRecord } from '../../register/openers.ts';
import { fromRecords, rowsOf } from '../../register/records.ts';
import { TRADE } from '../../register/trade-words.ts';
import { declarationNumber, jobNumber } from '../clearing-data.ts';
import { dutyReconRows, landedCostRows } from './duty-checks.ts';

/**
 * Both row types are taken from the functions that build the rows, so a field renamed there shows
 * up as a type error in the columns here.
 */
type Landed = ReturnType<typeof landedCostRows>[number];
type Reconciled = ReturnType<typeof dutyReconRows>[number];

/**
 * A function, so that the language is chosen when a table is drawn and not when the module loads.
 */
const cifValue = () => lang('CIF value', 'Thamani ya CIF');

/**
 * The types listed in from are the same five that the rows callback reads with rowsOf. Keep the
 * two in step: a type read but not listed would not be declared as a source of this table. Jobs
 * arrive with the highest landed cost first, and those with none are already left out.
 */
export function LandedCost() {
  return (
    <DerivedList<Landed>
      heading={lang(
        'Landed cost by shipment (CIF + duties + clearing charges)',
        'Gharama kamili kwa mzigo (CIF + ushuru + tozo)',
      )}
      from={['clearing_job', 'customs_declaration', 'customs_hs_line', 'clearing_charge', 'clearing_package']}
      rows={() =>
        landedCostRows({
          jobs: rowsOf('clearing_job'),
          declarations: rowsOf('customs_declaration'),
          hsLines: rowsOf('customs_hs_line'),
          charges: rowsOf('clearing_charge'),
          packages: rowsOf('clearing_package'),
        })
      }
      rowKey={({ job }) => job.clearingJobId}
      onRowClick={({ job }) => openRecord('clearing_job', job.clearingJobId)}
      search={false}
      empty={lang(
        'No landed-cost data yet. Add customs values (declarations/HS lines) and charges to a job to compute its landed cost.',
        'Bado hakuna takwimu. Weka thamani za forodha na tozo kwenye kazi ili kupata gharama yake kamili.',
      )}
      columns={[
        textColumn(TRADE.job(), ({ job }) => job.jobNumber, { strong: true, detail: ({ job }) => job.clientName }),
        amountColumn(cifValue(), (row) => row.cif),
        amountColumn(lang('Duties + taxes', 'Ushuru + kodi'), (row) => row.taxes),
        amountColumn(lang('Clearing charges', 'Tozo za ugomboaji'), (row) => row.charges),
        amountColumn(lang('Landed cost', 'Gharama kamili'), (row) => row.landed, {
          strong: true,
          tone: () => 'success',
        }),
        amountColumn(lang('Per unit', 'Kwa kipimo'), (row) => row.perUnit),
      ]}
    />
  );
}

/**
 * Held at module level so that the notice and the table below it use the same rows and cannot
 * disagree on what is flagged. clearing_job is listed although dutyReconRows does not take it,
 * because the job column shows a number looked up from those records.
 */
const reconciled = fromRecords(['customs_declaration', 'customs_hs_line', 'clearing_job'], () =>
  dutyReconRows(rowsOf('customs_declaration'), rowsOf('customs_hs_line')),
);

/**
 * The badge follows the flag, not the bare variance. An entered duty of 260,000 against a computed
 * 250,000 differs by 10,000, which is above the tolerated 5,000, so it shows the amount with a
 * plus sign in the danger tone. An entered 253,000 stays within the limit and reads "ok", though
 * its variance is not zero. A declaration without an assessment status is shown as a draft.
 */
export function DutyReconciliation() {
  // Counts as 0 while the rows are not loaded, so the warning stays hidden until there is
  // something to report.
  const flagged = reconciled.data?.filter(({ flag }) => flag).length ?? 0;
  return (
    <>
      {flagged > 0 && (
        <Notice tone="warning">
          {lang(
            `${flagged} declaration(s) differ from the EAC-CET computed duty by >2% — review before payment.`,
            `Matamko ${flagged} yanatofautiana na ushuru wa EAC-CET kwa zaidi ya 2% — kagua kabla ya kulipa.`,
          )}
        </Notice>
      )}
      <RecordList<Reconciled>
        heading={lang(
          'Duty reconciliation (entered vs EAC-CET computed)',
          'Ulinganisho wa ushuru (ulioandikwa na wa EAC-CET)',
        )}
        source={reconciled}
        rowKey={({ declaration }) => declaration.declarationId}
        onRowClick={({ declaration }) => openRecord('customs_declaration', declaration.declarationId)}
        search={false}
        emptyAction={false}
        empty={lang(
          'No declarations with HS lines yet. Add HS lines and the EAC-CET engine will validate the duty/VAT entered against TRA tariff rates.',
          'Bado hakuna matamko yenye mistari ya HS. Iongeze ili ushuru ulinganishwe na viwango vya TRA.',
        )}
        columns={[
          textColumn(TRADE.declaration(), ({ declaration }) => declarationNumber(declaration.declarationId), {
            strong: true,
          }),
          textColumn(TRADE.job(), ({ declaration }) => jobNumber(declaration.clearingJobId)),
          amountColumn(cifValue(), (row) => row.cif),
          amountColumn(lang('CET duty', 'Ushuru wa CET'), (row) => row.computedDuty),
          amountColumn(lang('Entered duty', 'Ushuru ulioandikwa'), (row) => row.enteredDuty),
          badgeColumn(lang('Variance', 'Tofauti'), ({ flag, variance }) =>
            flag
              ? { label: (variance > 0 ? '+' : '') + formatMoney(variance), tone: 'danger' }
              : { label: lang('ok', 'sawa'), tone: 'success' },
          ),
          badgeColumn(WORDS.status(), ({ declaration }) => statusLook(declaration.assessmentStatus || 'draft')),
        ]}
      />
    </>
  );
}
