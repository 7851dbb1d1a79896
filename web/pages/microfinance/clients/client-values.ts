import type { ClientInput } from '#contract/microfinance/clients/client-requests.ts';
import type { Client } from '#contract/microfinance/clients/client.ts';
import { kycInput, kycValues, type KycValues } from '#features/microfinance/kyc/kyc-values.ts';

/** A camera photo has no file. */
export interface ChosenPicture {
  dataUrl: string;
  file?: File;
}

export type ClientValues = KycValues &
  Record<'photo' | 'idFront' | 'idBack', ChosenPicture | null> & {
    branchId: string;
    loanOfficerUserId: string;
    contract: File[];
  };

export function clientValues(client: Partial<Client>): ClientValues {
  const attachments = { photo: null, idFront: null, idBack: null, contract: [] };
  return {
    ...kycValues(client),
    ...attachments,
    branchId: client.branchId ?? '',
    loanOfficerUserId: client.loanOfficerUserId ?? '',
  };
}

export function clientInput(values: ClientValues): ClientInput {
  return {
    ...kycInput(values),
    branchId: values.branchId || undefined,
    loanOfficerUserId: values.loanOfficerUserId.trim() || null,
  };
}
