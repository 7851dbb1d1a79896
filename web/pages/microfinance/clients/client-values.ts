/*
 * Converts between a stored client and the values of the client form. `clientValues` fills the
 * form, also from a partial client when registering, and `clientInput` builds the request body
 * without the attachments, which are sent separately.
 */
import type { ClientInput } from '#contract/microfinance/clients/client-requests.ts';
import type { Client } from '#contract/microfinance/clients/client.ts';
import {
  kycInput,
  kycValues,
  type KycValues,
  type WorkSection,
  workSectionOf,
} from '#features/microfinance/kyc/kyc-values.ts';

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
  // Null and the empty list mean that nothing new was chosen, not that the client has nothing on
  // file.
  const attachments = { photo: null, idFront: null, idBack: null, contract: [] };
  return {
    ...kycValues(client),
    ...attachments,
    branchId: client.branchId ?? '',
    loanOfficerUserId: client.loanOfficerUserId ?? '',
  };
}

/** Borrowers tell more of some kinds of work than staff are asked. It stays until the status is another. */
function workSectionsOfClient({ employmentStatus }: ClientValues, stored?: Client): WorkSection[] | undefined {
  // Undefined and an empty list say different things: undefined means the status is unchanged,
  // `[]` that the new status has no work section.
  if (employmentStatus === stored?.employmentStatus) return undefined;
  const section = workSectionOf(employmentStatus);
  return section ? [section] : [];
}

/**
 * An empty branch is left undefined, whereas a blank loan officer becomes an explicit null.
 */
export function clientInput(values: ClientValues, stored?: Client): ClientInput {
  return {
    ...kycInput(values, workSectionsOfClient(values, stored)),
    branchId: values.branchId || undefined,
    loanOfficerUserId: values.loanOfficerUserId.trim() || null,
  };
}
