import { computed } from '@preact/signals';
import { type Client, clientDisplayName, type StaffMember } from '#contract/microfinance/clients/client.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { memberDisplayName } from '#contract/team/team-member.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { branches } from '#core/session/locations.ts';
import { actingUserId, actor } from '#core/session/session-store.ts';
import { teamMembers } from '#features/team/team-members.ts';
import type { Option } from '#ui/form/options/options.ts';
import { clients, products, staff } from './lending-data.ts';

const shortId = (id: string) => `${id.slice(0, 8)}...`;

/** Whatever reads this while drawing starts the load of all clients. */
export const clientsById = computed(() => new Map(clients.data?.map((client) => [client.clientId, client])));

/** A client's own number and phone, which tell two of one name apart. */
export const clientNumbers = (client: Client | undefined) =>
  dotted(client?.clientNumber, formatPhone(client?.phoneNumber));

/** The name that came with the record is enough, and spares a phone the whole register. */
export function clientName({ clientId, clientName: given }: { clientId?: string | null; clientName?: string }): string {
  if (given || !clientId) return given || '—';
  return clientDisplayName(clientsById.value.get(clientId)) || shortId(clientId);
}

/** With those, for whoever is about to decide on a record of theirs, or on their money. */
export function clientInFull(record: { clientId: string; clientName?: string }): string {
  return dotted(clientName(record), clientNumbers(clientsById.value.get(record.clientId)));
}

export function productName({ productId, productName: given }: { productId?: string; productName?: string }): string {
  const current = products.data?.find((product) => product.productId === productId)?.name;
  return current || given || (productId ? shortId(productId) : '—');
}

export function branchName(branchId: string | undefined): string {
  return branches.data?.find((branch) => branch.branchId === branchId)?.name ?? '—';
}

const nameOf = (member: StaffMember) => member.name || member.fullName || member.email;

export function ownName(): string {
  return actor.value?.fullName || actor.value?.email || actingUserId();
}

export const formerStaff = () => lang('Former staff member', 'Mfanyakazi wa zamani');

/** Never a bare id. */
export function staffName(userId: string | null | undefined, fallback?: string): string {
  if (!userId) return fallback || '—';
  const member = staff.data?.find((one) => one.userId === userId);
  const known = (member && nameOf(member)) || fallback;
  if (known) return known;
  if (userId === actor.value?.userId) return ownName();
  if (/^client[:-]/.test(userId)) return lang('Client (portal)', 'Mteja (kupitia portal)');
  if (userId === 'system') return lang('System', 'Mfumo');
  // Whoever has moved from lending to other work is still a colleague.
  const colleague = staff.data && teamMembers.data?.find((one) => one.userId === userId);
  if (colleague) return memberDisplayName(colleague);
  const isLoading = !staff.data || teamMembers.state.value.status === 'loading';
  return isLoading ? lang('Staff member', 'Mfanyakazi') : formerStaff();
}

/** For a select of the module's staff, else of the whole team. Whoever the record names stays a choice, also after they have left. */
export function staffOptions(currentId: string | undefined = actingUserId()): Option[] {
  const people = staff.data?.length === 0 ? teamMembers.data : staff.data;
  const ids = (people ?? []).map(({ userId }) => userId);
  const offered = !currentId || ids.includes(currentId) ? ids : [currentId, ...ids];
  return offered.map((userId) => ({ value: userId, label: staffName(userId) }));
}
