/*
 * Shows the demurrage screen: key figures, the list of containers on the clock and a timeline of
 * free days used. Its rows come from clock, which joins the package list, the job list and the
 * clearing settings, so the three parts of the screen draw on the same data. From an overdue row a
 * user may raise a charge, which reloads the charges, works out the days still unbilled and posts
 * a charge for just those.
 */
import { sumBy } from '#contract/money.ts';
import { clamp, wholePercentOf } from '#contract/numbers.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { joined } from '#core/requests/joined.ts';
import { failureText } from '#core/requests/request.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Progress } from '#ui/feedback/progress.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, badgeColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { openRecord } from '../../register/openers.ts';
import { Kpis } from '../../register/panels.tsx';
import { fleetData, listOf, mayKeep, modeSettings, scoped } from '../../register/records.ts';
import { containersOnTheClock, daysText, demurrageSettings } from '../clearing-data.ts';
import { demurrageCharge, type DemurrageRow, unbilledDays } from './demurrage-clock.ts';

/**
 * Keyed by the status values of riskOf. A new status there needs a tone here, or the lookups by
 * status no longer type-check.
 */
const TONES = { overdue: 'danger', at_risk: 'warning', ok: 'success' } as const;

/**
 * Created once for the module, so the figures, the list and the timeline read one shared source.
 */
const clock = joined([listOf('clearing_package'), listOf('clearing_job'), modeSettings.clearing], containersOnTheClock);

/**
 * Bills the overdue days of one row that no standing charge covers yet. The row comes from the
 * screen, while the charges are reloaded first: with 5 days overdue and 3 billed in the meantime,
 * the new charge is for 2.
 */
async function raiseDemurrageCharge(row: DemurrageRow): Promise<unknown> {
  // Read afresh, since a colleague may have billed these days a moment ago.
  const charges = await listOf('clearing_charge').reload();
  // Without the current charges the unbilled days are unknown, so a failed reload ends here and
  // nothing is posted.
  if (!charges.ok) return toast(failureText(charges), 'error');
  const days = unbilledDays(row, charges.data);
  // Posting now would create a charge with a quantity and a total of zero, so the user gets a
  // message instead.
  if (days === 0)
    return toast(
      lang(`All overdue days of ${row.ref} are already charged.`, `Siku zote za ${row.ref} zimeshatozwa.`),
      'info',
    );
  const body = demurrageCharge(row, days);
  return runRequest({
    request: () => fleetData.call('POST /tarvolt360/clearing-charges', { query: scoped(), body }),
    success: `${lang('Demurrage charge raised:', 'Tozo ya kuchelewa imewekwa:')} ${formatMoney(body.totalAmount)}`,
  });
}

/**
 * The tone follows the status and the label follows the days. A row 3 days over reads "3d over";
 * on its last free day overdue is 0, so it reads "0d left".
 */
function riskLook({ status, overdue, toFree }: DemurrageRow): BadgeLook {
  return {
    tone: TONES[status],
    label: overdue ? lang(`${overdue}d over`, `siku ${overdue} zaidi`) : lang(`${toFree}d left`, `bado siku ${toFree}`),
  };
}

function termsText(): string {
  const {
    demurrageFreeDaysDry: dry,
    demurrageFreeDaysReefer: reefer,
    demurrageFreeDaysTransit: transit,
    demurrageDailyRate,
  } = demurrageSettings();
  const rate = formatMoney(demurrageDailyRate);
  return lang(
    `Free-time clock — dry ${dry}d / reefer ${reefer}d / transit ${transit}d at ${rate}/day. Adjust in Settings → Demurrage.`,
    `Siku za bure — kawaida ${dry} / baridi ${reefer} / transiti ${transit}, kisha ${rate} kwa siku. Badili kwenye Mipangilio → Tozo za kuchelewa.`,
  );
}

/**
 * The timeline takes the first ten rows as they come, so the order of clock decides which
 * containers appear there. Its bars are held between 4 and 100: 17 days in against 14 free would
 * pass 100 percent and is cut to a full bar, while a container on day 0 still shows a sliver.
 */
export function View() {
  const rows = clock.data;
  // Gives undefined while the rows are not loaded, which keeps "not known yet" apart from a true
  // count of 0.
  const count = (status: string) => rows?.filter((row) => row.status === status).length;
  return (
    <Screen title={lang('Demurrage & detention', 'Tozo za kuchelewa')} description={termsText()}>
      <Kpis
        cards={[
          { label: lang('Containers tracked', 'Makontena yanayofuatiliwa'), value: rows?.length },
          { label: lang('At risk', 'Hatarini'), value: count('at_risk'), tone: 'warning' },
          { label: lang('Overdue', 'Yaliyochelewa'), value: count('overdue'), tone: 'danger' },
          {
            label: lang('Exposure', 'Gharama tarajiwa'),
            value: rows && formatMoney(sumBy(rows, (row) => row.amount)),
            tone: 'danger',
          },
        ]}
      />
      <RecordList<DemurrageRow>
        label={lang('Demurrage & detention clock', 'Saa ya tozo za kuchelewa')}
        source={clock}
        rowKey={(row) => row.packageId}
        onRowClick={(row) => openRecord('clearing_package', row.packageId)}
        rowActions={(row) => [
          row.overdue > 0 &&
            mayKeep('clearing_charge') && {
              label: lang('Raise charge', 'Weka tozo'),
              // Offered on an overdue row even if its days are already billed, because the rows
              // carry no billing data. raiseDemurrageCharge finds that out after its reload.
              run: () => raiseDemurrageCharge(row),
            },
        ]}
        searchText={(row) => row.containerNumber}
        empty={lang(
          'No containers in the yard yet. Receive a package / container (with a receipt date) to start the free-time clock.',
          'Bado hakuna makontena yadi. Pokea mzigo (na tarehe ya kupokea) ili siku za bure zianze kuhesabiwa.',
        )}
        columns={[
          textColumn(lang('Container', 'Kontena'), (row) => row.ref, {
            strong: true,
            detail: (row) => row.containerNumber,
          }),
          textColumn(lang('Job / client', 'Kazi / mteja'), (row) => `${row.jobNumber} · ${row.clientName}`, {
            phone: 'double',
          }),
          numberColumn(lang('In yard', 'Yadi'), (row) => row.daysIn, { format: daysText }),
          numberColumn(lang('Free', 'Bure'), (row) => row.freeDays, { format: daysText }),
          badgeColumn(WORDS.status(), riskLook),
          amountColumn(lang('Demurrage', 'Tozo'), (row) => row.amount || undefined),
        ]}
      />
      {rows && rows.length > 0 && (
        <Card title={lang('Last-free-day timeline', 'Mwisho wa siku za bure')}>
          {rows.slice(0, 10).map(({ packageId, ref, daysIn, freeDays, status }) => (
            <Progress
              key={packageId}
              label={ref}
              value={clamp(wholePercentOf(daysIn, freeDays), 4, 100)}
              tone={status === 'ok' ? 'accent' : TONES[status]}
              detail={lang(`${daysIn}/${freeDays}d`, `siku ${daysIn}/${freeDays}`)}
            />
          ))}
        </Card>
      )}
    </Screen>
  );
}
