import type { ConflictCheck, FirmClient, FirmSettings, Party, ProgressLink, ServiceType } from './firm.ts';
import type { Matter } from './matter.ts';

/** With a `clientId` it changes that client: a field left out stays, and an empty text empties it. */
export interface ClientBody {
  displayName: string;
  clientKind: 'person' | 'org';
  phone?: string;
  email?: string;
  kycStatus?: 'unknown' | 'pending' | 'verified' | 'rejected';
  portalEnabled?: boolean;
  contactPersonName?: string;
  notes?: string;
  clientId?: string;
  crmContactId?: string;
}

export interface PartyBody {
  name: string;
  kind: 'person' | 'org';
  phone?: string;
  tin?: string;
  nationalId?: string;
  email?: string;
  notes?: string;
}

export interface ClientProfile {
  client: FirmClient;
  matters?: Matter[];
  openMatters?: number;
  /** Production: these two are our own. */
  conflictChecks?: ConflictCheck[];
  crmContactName?: string | undefined;
}

export interface ClientFile {
  id: string;
  kind: 'document' | 'task_file';
  title?: string | undefined;
  fileName?: string | undefined;
  createdAt?: string | undefined;
  sizeBytes?: number | undefined;
  uploadedByName?: string | undefined;
  clientVisible?: boolean | undefined;
  downloadable?: boolean;
  externalUrl?: string | undefined;
  matterId?: string | undefined;
  matterNo?: string | undefined;
  matterTitle?: string | undefined;
  taskId?: string;
}

export interface Screened {
  name?: string;
  phone?: string;
  tin?: string;
}

declare module '#contract/requests.ts' {
  interface Requests {
    /**
     * Production: a member behind an ethical wall of one of the client's cases cannot change the client's `phone` or
     * `email`. A corrected name, phone or e-mail also replaces the old one on the client's customer and case invoices. Where
     * the old name was another customer's, that one keeps it, and the case invoices go on to whom the new name means.
     */
    'POST /attorneys/clients': { body: ClientBody; reply: FirmClient; updates: boolean };
    'GET /attorneys/clients/:clientId/full-profile': { reply: ClientProfile };
    'GET /attorneys/clients/:clientId/files': { reply: { files?: ClientFile[] } };
    'POST /attorneys/clients/:clientId/portal-session': { body: {}; reply: { portalUrl?: string; token?: string } };
    'POST /attorneys/clients/:clientId/progress-link': { body: {}; reply: { progressLink?: ProgressLink } };
    'POST /attorneys/parties': { body: PartyBody; reply: Party };
    'PATCH /attorneys/parties/:partyId': { body: PartyBody & { partyId: string } };
    'PATCH /attorneys/settings': { body: FirmSettings; reply: FirmSettings };
    /** With a `serviceTypeId` it changes that type. */
    'POST /attorneys/service-types': {
      body: Omit<ServiceType, 'serviceTypeId'> & { serviceTypeId?: string | undefined };
      reply: ServiceType;
      updates: boolean;
    };
    'GET /attorneys/conflict-checks': { reply: { conflictChecks?: ConflictCheck[] } };
    /**
     * Production: an opponent whom nobody has entered as a party is a possible match too: a name that was screened for a
     * running case, or that stands whole in its title. The reason names no case.
     */
    'POST /attorneys/conflict-checks': { body: Screened; reply: ConflictCheck };
    /**
     * Production: a check that is marked clear opens the cases that were opened with it and are still in conflict review.
     * Any other result puts those back that it opened.
     */
    'PATCH /attorneys/conflict-checks/:conflictCheckId': {
      body: { result: 'clear' | 'potential' | 'blocked'; dispositionNotes?: string };
      reply: ConflictCheck;
    };
  }
}
