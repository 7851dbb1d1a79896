import type { OfTenant } from '../../requests.ts';
import { detailText, type ManufacturingAction } from '../action.ts';

export const VERDICTS = ['certified', 'returned', 'rejected'] as const;

export type Verdict = (typeof VERDICTS)[number];

export type CertifyRequest = OfTenant & { actionId: string; decision: Verdict; remarks: string };

/** Empty for a record that needs no sign-off, or is older than that. */
export const certificationOf = ({ details }: ManufacturingAction) => detailText(details, 'certificationStatus');

export const awaitsDecision = (action: ManufacturingAction) =>
  ['pending', 'returned'].includes(certificationOf(action));
