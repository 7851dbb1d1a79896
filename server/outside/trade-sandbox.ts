import { randomInt } from 'node:crypto';
import { inBoth } from '#contract/both-languages.ts';
import { today } from '#contract/calendar-day.ts';

// Stand-ins for the customs system, the port, the identity register and a document reader. Each answer says so.

const note = (service: string, swahili = service) => ({
  sandboxNote: inBoth([`Sandbox: ${service} was not asked.`, `Majaribio: hakuna kilichoulizwa ${swahili}.`]),
});

const ASSESSMENT_STEPS = ['lodged', 'assessed', 'paid', 'released'];

/** Each call takes a declaration one step further. */
export function askTancis({
  tansadNumber,
  assessmentStatus = '',
}: {
  tansadNumber?: string;
  assessmentStatus?: string;
}) {
  const next = ASSESSMENT_STEPS[ASSESSMENT_STEPS.indexOf(assessmentStatus) + 1] ?? 'released';
  return {
    tansadNumber: tansadNumber || `SBX-TZDL-${today().slice(2, 4)}-${randomInt(1e6, 1e7)}`,
    assessmentStatus: next,
    ...note('TANCIS'),
  };
}

/** Cargo comes in at the gate, and leaves once customs has released it. */
export function askPort(isReleased: boolean) {
  const whereabouts = isReleased
    ? { gateStatus: 'gate_out', status: 'released' }
    : { gateStatus: 'gate_in', status: 'in_warehouse' };
  return { ...whereabouts, ...note('the port', 'bandarini') };
}

export function checkIdentity({ documentNumber, expiryDate }: { documentNumber?: string; expiryDate?: string }) {
  const isSound = Boolean(documentNumber) && (!expiryDate || expiryDate >= today());
  return {
    verificationStatus: isSound ? 'verified' : 'failed',
    ...note('the identity register', 'kwenye rejista ya vitambulisho'),
  };
}

export function readDocumentNumber(known: string | undefined) {
  return {
    documentNumber: known || `SBX-${randomInt(1e9, 1e10)}`,
    ...note('the document reader', 'kwa msomaji wa hati'),
  };
}
