/*
 * Fills a demo company with clearing jobs at different stages, plus a quotation, rate cards, a
 * bond and a licence. Records are posted through the API, so they pass through the same routes as
 * real entries; only the dates of ledger entries are changed directly in the store. Each job is
 * created first, because its charges, cargo, declaration and payment need its id, and its status
 * is set last. Dates count from today, so the demo does not grow stale.
 */
import { addDays, today } from '#contract/calendar-day.ts';
import { standardChecklist } from '#contract/fleet/clearing/checklist.ts';
import { computeDuty } from '#contract/fleet/clearing/customs-duty.ts';
import type { RecordOf } from '#contract/fleet/record-types.ts';
import { defineDemo } from '#server/platform/demo.ts';
import { recordsOf } from '../fleet-store.ts';

/**
 * arrival is in days from today, negative for cargo that has come in. cif drives the fees and
 * taxes of a job, and status decides how far its declaration and cargo are taken.
 */
const JOBS = [
  {
    clientName: 'Mwanza Tiles Ltd',
    containerNumber: 'MSKU 482113-7',
    originPort: 'Ningbo',
    carrierName: 'Maersk',
    hsCode: '6907.21',
    description: 'Ceramic tiles',
    cif: 48_000_000,
    arrival: -19,
    status: 'customs_processing',
    clearingAgent: 'Zuhura Mbwana',
  },
  {
    clientName: 'Kariakoo Spares Centre',
    containerNumber: 'TGHU 771204-2',
    originPort: 'Jebel Ali',
    carrierName: 'MSC',
    hsCode: '8708.29',
    description: 'Vehicle parts',
    cif: 31_500_000,
    arrival: -12,
    status: 'duty_payment_pending',
    clearingAgent: 'Peter Lyimo',
  },
  {
    clientName: 'Jua Kali Solar',
    containerNumber: 'CMAU 309856-1',
    originPort: 'Shenzhen',
    carrierName: 'CMA CGM',
    hsCode: '8541.43',
    description: 'Solar panels',
    cif: 86_000_000,
    arrival: -30,
    status: 'completed',
    clearingAgent: 'Zuhura Mbwana',
  },
  {
    clientName: 'Mlimani Home Appliances',
    containerNumber: 'PCIU 865530-4',
    originPort: 'Mundra',
    carrierName: 'PIL',
    hsCode: '8418.10',
    description: 'Refrigerators',
    cif: 54_200_000,
    arrival: -5,
    status: 'released',
    clearingAgent: 'Peter Lyimo',
  },
  {
    clientName: 'Songwe Agro Inputs',
    containerNumber: 'MRKU 120947-9',
    originPort: 'Durban',
    carrierName: 'Maersk',
    hsCode: '3102.10',
    description: 'Urea fertiliser',
    cif: 39_000_000,
    arrival: 6,
    status: 'awaiting_documents',
    clearingAgent: 'Amani Kweka',
  },
] as const;

/**
 * Serves as a charge, a quotation line and a rate card. Jobs replace unitAmount with a fee worked
 * out from their cargo, so 650,000 shows only on the quotation and the card.
 */
const AGENCY_FEE = {
  chargeName: 'Agency fee',
  category: 'agency_fee',
  chargeType: 'revenue',
  taxTreatment: 'vatable',
  unitAmount: 650_000,
};
const PORT_CHARGES = {
  chargeName: 'Port charges',
  category: 'port_charge',
  chargeType: 'disbursement',
  taxTreatment: 'out_of_scope',
  unitAmount: 1_180_000,
};
/**
 * An expense at a fixed amount, which the payment of a completed job leaves out of its sum.
 */
const RUNNER = {
  chargeName: 'Port runner and copies',
  category: 'documentation',
  chargeType: 'expense',
  taxTreatment: 'out_of_scope',
  unitAmount: 85_000,
};

const inDays = (days: number) => addDays(today(), days);

const SEA = { transportMode: 'sea', portPoint: 'Dar es Salaam' };

/**
 * The caller names the type of the answer; nothing checks it at run time.
 */
type Post = <Saved>(path: string, body: object) => Promise<Saved>;

type ArrivedJob = (typeof JOBS)[number] & { clearingJobId: string; fee: number; portCharges: number };

/** From the gate of the warehouse to the client's payment. */
async function clearCargo(post: Post, job: ArrivedJob) {
  const { clearingJobId, containerNumber, hsCode, description, cif, arrival, status, fee, portCharges } = job;
  const isCompleted = status === 'completed';
  // The spread comes first so that the job's own port charges replace the standard amount.
  for (const charge of [{ ...PORT_CHARGES, unitAmount: portCharges }, RUNNER])
    await post('clearing-charges', { ...charge, clearingJobId });
  // Cargo of a completed job has left and has no bay. Otherwise the bay number is the days since
  // arrival with the sign turned, so an arrival of -19 gives Bay 19.
  const whereabouts = isCompleted
    ? { status: 'delivered', gateStatus: 'gate_out' }
    : { status: 'in_warehouse', gateStatus: 'gate_in', binLocation: `Bay ${-arrival}` };
  await post('clearing-packages', {
    ...whereabouts,
    clearingJobId,
    containerNumber,
    description,
    packageType: 'container',
    containerSize: '40ft',
    quantity: 1,
    receivedAt: `${inDays(arrival)}T06:00:00.000Z`,
  });
  // The same tax figures go on the declaration and on its one goods line, so the two agree. The
  // declaration's total is added up by its register and need not be sent.
  const { dutyRate, dutyAmount, vatAmount, exciseAmount } = computeDuty(hsCode, cif, {});
  const taxes = { customsValueAmount: cif, dutyAmount, vatAmount, exciseAmount };
  // The importer's number is made up from the first two digits of cif: 48,000,000 gives
  // 148-204-887. The answer's declarationId is needed by the goods line and by every lodging.
  const { declarationId } = await post<RecordOf<'customs_declaration'>>('customs-declarations', {
    ...taxes,
    clearingJobId,
    customsOffice: 'Long Room, Dar es Salaam',
    importerTin: `1${String(cif).slice(0, 2)}-204-887`,
  });
  await post('customs-hs-lines', { ...taxes, declarationId, hsCode, description, dutyRate });
  // Each lodging can record one further step, and four match the four milestones known to the
  // lodge route. Jobs still in customs or waiting for duty stop after two.
  const steps = isCompleted || status === 'released' ? 4 : 2;
  // The calls are awaited one by one because each starts from the status that the one before it
  // left.
  for (let step = 0; step < steps; step++) await post('customs-declarations/lodge', { declarationId });
  // A completed job pays the fee and port charges: for a cif of 86,000,000 that is 1,210,000 +
  // 1,775,000 = 2,985,000. Others pay 1,000,000 on account. The date is four days after arrival
  // but no later than yesterday, so -19 gives -15 and -5 gives -1.
  await post('client-ledger', {
    clearingJobId,
    entryType: 'payment',
    reference: 'CRDB transfer',
    creditAmount: isCompleted ? fee + portCharges : 1_000_000,
    entryDate: inDays(Math.min(arrival + 4, -1)),
  });
}

export const clearingDemo = defineDemo({
  name: 'fleet-clearing',
  async fill({ api, context }) {
    const entries = recordsOf('client_ledger_entry');
    const post: Post = (path, body) => api.post(`/api/tarvolt360/${path}`, body);

    for (const job of JOBS) {
      const { clientName, containerNumber, originPort, carrierName, description, cif, arrival, clearingAgent } = job;
      // Cargo due today would count as not yet arrived. Such a job gets a permit application
      // instead of the warehouse, customs and payment records.
      const hasArrived = arrival < 0;
      // Dearer cargo costs more to clear.
      const fee = 350_000 + cif / 100;
      // For a cif of 48,000,000 the fee is 350,000 + 480,000 = 830,000 and the port charges are
      // 700,000 + 600,000 = 1,300,000.
      const portCharges = 700_000 + cif / 80;
      // The bill of lading number keeps just the digits of the container number, so 482113-7
      // becomes BL4821137. Arrived cargo gets five verified documents, and cargo still at sea
      // three missing ones.
      const { clearingJobId } = await post<RecordOf<'clearing_job'>>('clearing-jobs', {
        ...SEA,
        clientName,
        containerNumber,
        originPort,
        carrierName,
        clearingAgent,
        eta: inDays(arrival),
        cargoDescription: description,
        blNumber: `BL${containerNumber.replaceAll(/\D/g, '')}`,
        documentChecklist: standardChecklist(hasArrived ? 'verified' : 'missing').slice(0, hasArrived ? 5 : 3),
      });
      await post('clearing-charges', { ...AGENCY_FEE, clearingJobId, unitAmount: fee });
      if (hasArrived) await clearCargo(post, { ...job, clearingJobId, fee, portCharges });
      else
        await post('cargo-permits', {
          clearingJobId,
          authority: 'TFRA',
          permitType: 'Fertiliser import permit',
          status: 'applied',
        });
      // Entries that came from charges are moved to the day after arrival, ahead of the payment,
      // which has no chargeId and keeps its date. The cap matters for cargo still at sea: an
      // arrival of 6 would give 7, so the entry is dated yesterday.
      for (const { ledgerEntryId, chargeId } of entries.list(context, { clearingJobId })) {
        if (chargeId) entries.update(context, ledgerEntryId, { entryDate: inDays(Math.min(arrival + 1, -1)) });
      }
      // The job was created without a status and so began as new_job. It is moved on once its
      // records are in place.
      await post('records/transition', { recordType: 'clearing_job', recordId: clearingJobId, status: job.status });
    }

    // Overrides the register's draft status and uses the standard amounts, since no cargo value is
    // known here. The total is left to the register, which works it out from the lines.
    await post('clearing-quotations', {
      ...SEA,
      clientName: 'Dodoma Furniture Mart',
      origin: 'Foshan',
      destination: 'Dodoma',
      cargoDescription: 'Office furniture, 1 × 40ft',
      status: 'sent',
      lines: [AGENCY_FEE, PORT_CHARGES],
    });
    await post('clearing-rate-cards', { ...AGENCY_FEE, name: 'Agency fee, 40ft import', transportMode: 'sea' });
    await post('clearing-rate-cards', {
      ...PORT_CHARGES,
      name: 'Wharfage and handling, 40ft',
      transportMode: 'sea',
      supplierName: 'Tanzania Ports Authority',
    });
    // Both expiry dates lie ahead whenever the demo is filled, the bond's by 140 days and the
    // licence's by 24.
    await post('customs-bonds', {
      bondNumber: 'CB8-2291',
      bondType: 'Transit',
      guarantorName: 'Alliance Insurance',
      amount: 500_000_000,
      expiresAt: inDays(140),
    });
    await post('broker-credentials', {
      credentialType: 'customs_agent_licence',
      referenceNumber: 'TRA/CFA/0614',
      expiresAt: inDays(24),
    });
  },
});
