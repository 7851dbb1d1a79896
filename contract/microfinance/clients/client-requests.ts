import type { EmailVerdict } from '#contract/auth/registration.ts';
import type { OfTenant } from '#contract/requests.ts';
import type { ClientPhotos, FullProfile, ProfileEntries, ProfileList } from './client-profile.ts';
import type { Client, ClientCompliance, ClientDetails, Group } from './client.ts';

export type ClientInput = ClientDetails &
  Pick<Client, 'firstName' | 'lastName' | 'phoneNumber'> & { branchId?: string };

/** Only what is sent changes, and null clears a field. */
export type ClientChanges = Partial<ClientInput> &
  ClientCompliance & { status?: 'active'; blacklistReason?: null; editReason?: string };

export type GroupInput = Pick<
  Group,
  | 'groupName'
  | 'formationDate'
  | 'meetingFrequency'
  | 'meetingDay'
  | 'meetingLocation'
  | 'chairpersonClientId'
  | 'secretaryClientId'
  | 'treasurerClientId'
  | 'loanOfficerUserId'
>;

export const GROUP_ROLES = ['member', 'chairperson', 'secretary', 'treasurer'] as const;
export type GroupRole = (typeof GROUP_ROLES)[number];

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /auth/validate-email': { query: { email: string }; reply: Partial<EmailVerdict> };

    'GET /mf/clients/:clientId': { reply: Client };
    'POST /mf/clients': { body: OfTenant & ClientInput & { createdByUserId: string }; reply: Client; own: true };
    /**
     * Production: with a new branch or officer go the client's unpaid loans, undecided applications and open savings. The
     * money that has moved stays in the books of its branch, and the two branches owe each other what is left. With
     * another `phoneNumber`, whoever is signed in to the client's portal signs in again.
     */
    'PUT /mf/clients/:clientId': { body: ClientChanges };
    'DELETE /mf/clients/:clientId': { own: true };
    'POST /mf/clients/:clientId/blacklist': { body: { reason: string } };
    'GET /mf/clients/:clientId/full-profile': { reply: FullProfile };
    'POST /mf/clients/:clientId/profile/:list': { body: ProfileEntries[ProfileList]; own: true };
    'DELETE /mf/clients/:clientId/profile/:list/:entryId': { body: { editReason: string }; own: true };
    'GET /mf/clients/:clientId/photos': { reply: ClientPhotos };
    'POST /mf/clients/:clientId/photo': { form: { file: Blob }; reply: { photoUrl?: string } };
    'POST /mf/clients/:clientId/id-documents': {
      form: { file: Blob; side: 'front' | 'back' | 'contract'; documentType: 'national_id' | 'employment_contract' };
      reply: { fileUrl?: string; documentUrl?: string };
    };
    'POST /mf/notifications/send-sms': {
      body: OfTenant & { clientId: string; phoneNumber: string; message: string; channel: 'sms' | 'whatsapp' };
    };

    'GET /mf/groups': { query: OfTenant; reply: { groups?: Group[] } };
    'GET /mf/groups/:groupId': { reply: Group & { members?: Client[] } };
    'POST /mf/groups': { body: OfTenant & GroupInput; reply: Group; own: true };
    /** Production: a group belongs to its chairperson's branch. Its officers may still belong to another one. */
    'PUT /mf/groups/:groupId': { body: GroupInput & { editReason: string }; reply: Group; own: true };
    'DELETE /mf/groups/:groupId': {};
    'POST /mf/groups/:groupId/members': { body: { clientId: string } };
    'PATCH /mf/groups/:groupId/members/:clientId/role': { body: { role: GroupRole } };
    'POST /mf/groups/:groupId/members/:clientId/move': { body: { toGroupId: string } };
    'DELETE /mf/groups/:groupId/members/:clientId': {};
  }
}
