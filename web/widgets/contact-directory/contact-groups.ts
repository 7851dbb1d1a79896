import type { ContactGroup } from '#contract/crm/contact.ts';
import { api, mapResult } from '#core/request.ts';
import { createResource } from '#core/resource.ts';
import { tenantId } from '#core/session/session-store.ts';
import type { Option } from '#ui/form/options.ts';

export const contactGroups = createResource(async () =>
  mapResult(
    await api.get<{ groups?: ContactGroup[] }>('/crm/contact-groups', { query: { tenantId: tenantId() } }),
    ({ groups = [] }) => groups.toSorted((first, second) => first.groupName.localeCompare(second.groupName)),
  ),
);

/** Every group with its size, after an option for none. */
export function groupOptions(noneLabel: string): Option[] {
  const groups = (contactGroups.data ?? []).map(({ groupId, groupName, memberCount = 0 }) => ({
    value: groupId,
    label: `${groupName} (${memberCount})`,
  }));
  return [{ value: '', label: noneLabel }, ...groups];
}
