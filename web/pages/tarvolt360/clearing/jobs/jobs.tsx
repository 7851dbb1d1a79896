/*
 * Draws the clearing jobs page: the job register, a job board, a tracking list of shipments and
 * the quotation register, one below the other. The two registers name a record type and describe
 * their columns as functions of one record. The tracking list has no records of its own: its rows
 * are worked out from the clearing jobs by shipmentTrackingRows, and etaLook turns the days left
 * of each row into a badge. A row of the tracking list opens the job behind it.
 */
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, badgeColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { DerivedList } from '../../register/derived-list.tsx';
import { label, routeText, statusLook } from '../../register/display.ts';
import { newAction, openRecord } from '../../register/openers.ts';
import { rowsOf } from '../../register/records.ts';
import { RegisterList, statusColumn, WithRecords } from '../../register/register-list.tsx';
import { TRADE } from '../../register/trade-words.ts';
import { JobBoard } from './job-board.tsx';
import { shipmentTrackingRows } from './job-rules.ts';

/**
 * Taken from what shipmentTrackingRows returns, so a field changed there shows up here as a type
 * error and not as an empty cell.
 */
type Shipment = ReturnType<typeof shipmentTrackingRows>[number];

/**
 * The Stage column gets its text from here through stages.label, so a stage added in job-rules.ts
 * needs its English and Swahili words in this table too.
 */
const stages = vocabulary({
  arrived: ['Arrived / cleared', 'Umefika / umetoka'],
  customs: ['At customs', 'Forodhani'],
  documents: ['Docs / pre-arrival', 'Nyaraka / kabla ya kufika'],
  in_transit: ['In transit', 'Safarini'],
});

/**
 * Picks the badge by the first case that fits: no day count, then an exception, then the plain
 * count. Days are negative once the ETA has passed, so they are negated for display: -4 with an
 * exception reads "4d overdue" in the danger tone, while -4 without one reads "4d ago".
 */
function etaLook({ etaDays, exception, job }: Shipment): BadgeLook | undefined {
  // Must come first, since the arithmetic below would print NaN for a missing count. The ETA is
  // then shown as it was entered, without a tone, and a job with no ETA gets no badge.
  if (etaDays === undefined) return job.eta ? { label: job.eta } : undefined;
  // Comes before the general wording because a passed ETA alone is not enough for the danger tone:
  // the row must be marked as an exception as well.
  if (exception) return { label: lang(`${-etaDays}d overdue`, `imechelewa siku ${-etaDays}`), tone: 'danger' };
  // Zero counts as still to come, so a shipment due today reads "in 0d".
  const words =
    etaDays < 0
      ? lang(`${-etaDays}d ago`, `siku ${-etaDays} zilizopita`)
      : lang(`in ${etaDays}d`, `baada ya siku ${etaDays}`);
  // Everything up to three days is a warning, which includes the negative counts that were no
  // exception: -4, 0 and 3 give a warning, 4 gives success.
  return { label: words, tone: etaDays <= 3 ? 'warning' : 'success' };
}

/**
 * Hands DerivedList the record type it depends on and a function that works out the rows. If
 * shipmentTrackingRows is ever given a second record type, that type belongs in "from" too. The
 * job's id serves as the row key, so a job may appear in the list once at most.
 */
function ShipmentTracking() {
  // The carrier column uses || and not ??, so an empty carrier name also gives way to the vessel,
  // flight or truck.
  return (
    <DerivedList<Shipment>
      heading={lang('Shipment tracking & ETA', 'Ufuatiliaji wa mizigo')}
      from={['clearing_job']}
      rows={() => shipmentTrackingRows(rowsOf('clearing_job'))}
      rowKey={({ job }) => job.clearingJobId}
      onRowClick={({ job }) => openRecord('clearing_job', job.clearingJobId)}
      search={false}
      empty={lang(
        'No active shipments. Create a clearing job with a carrier and ETA to track goods in motion.',
        'Hakuna mizigo safarini. Fungua kazi yenye msafirishaji na tarehe ya kufika.',
      )}
      columns={[
        textColumn(TRADE.job(), ({ job }) => job.jobNumber, { strong: true, detail: ({ job }) => job.clientName }),
        textColumn(
          lang('Carrier / vessel', 'Msafirishaji / meli'),
          ({ job }) => job.carrierName || job.vesselFlightTruck,
          { detail: ({ job }) => label(job.transportMode) },
        ),
        textColumn(TRADE.route(), ({ job }) => routeText(job.originPort, job.portPoint), { phone: 'double' }),
        badgeColumn('ETA', etaLook, { phone: 'double' }),
        textColumn(lang('Stage', 'Hatua'), ({ stage }) => stages.label(stage)),
        badgeColumn(WORDS.status(), ({ job }) => statusLook(job.status)),
      ]}
    />
  );
}

/**
 * JobBoard takes no props and is handed to WithRecords as a function, so that it is not drawn
 * before WithRecords calls for it. The tracking list stands outside that wrapper, because it names
 * its record type itself.
 */
export function View() {
  // The Ref column shows the first filled one of container, AWB and BL number, so a job with both
  // a container and a BL shows just the container. The other two can still be found, as searchText
  // adds both numbers to the search. A job without a charge counts as 0 in the amount column, and
  // a quotation without a route shows its transport mode instead.
  return (
    <Screen
      title={lang('Clearing jobs', 'Kazi za ugomboaji')}
      mainAction={newAction('clearing', TRADE.job())}
      moreActions={[newAction('clearingQuotation', lang('Quotation', 'Nukuu'))]}
    >
      <RegisterList<'clearing_job'>
        type="clearing_job"
        search={lang('Search job, client, container, BL/AWB…', 'Tafuta kazi, mteja, kontena, BL/AWB…')}
        searchText={(job) => [job.blNumber, job.awbNumber]}
        columns={[
          textColumn(TRADE.job(), (job) => job.jobNumber, { strong: true, nowrap: true }),
          textColumn(TRADE.client(), (job) => job.clientName, { phone: 'double' }),
          textColumn(TRADE.mode(), (job) => label(job.transportMode), { phone: 'hidden' }),
          textColumn(lang('Ref', 'Kumbukumbu'), (job) => job.containerNumber || job.awbNumber || job.blNumber, {
            phone: 'hidden',
          }),
          textColumn(lang('Port', 'Bandari'), (job) => job.portPoint, { phone: 'hidden' }),
          amountColumn(TRADE.agreedTotal(), (job) => job.chargeAmount ?? 0),
          statusColumn(),
        ]}
      />
      <WithRecords types={['clearing_job']}>{() => <JobBoard />}</WithRecords>
      <ShipmentTracking />
      <RegisterList<'clearing_quotation'>
        type="clearing_quotation"
        heading={lang('Quotations', 'Nukuu za bei')}
        emptyAction={false}
        searchText={(quotation) => quotation.cargoDescription}
        empty={lang('No clearing quotations yet.', 'Bado hakuna nukuu za bei.')}
        columns={[
          textColumn(lang('Quote', 'Nukuu'), (quotation) => quotation.quotationNumber, { strong: true }),
          textColumn(TRADE.client(), (quotation) => quotation.clientName),
          textColumn(
            TRADE.route(),
            (quotation) =>
              routeText(quotation.origin, quotation.destination || quotation.portPoint) ||
              label(quotation.transportMode),
          ),
          numberColumn(lang('Lines', 'Mistari'), (quotation) => quotation.lines?.length ?? 0, { phone: 'hidden' }),
          amountColumn(WORDS.total(), (quotation) => quotation.totalAmount),
          statusColumn(),
        ]}
      />
    </Screen>
  );
}
