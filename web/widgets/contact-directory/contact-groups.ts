import type { ContactGroup } from '#contract/crm/contact.ts';
import { mapResult } from '#core/request.ts';
import { createResource } from '#core/resource.ts';
import { tenantApi } from '#core/session/tenant-api.ts';
import type { Option } from '#ui/form/options.ts';

export const contactGroups = createResource(async () =>
  mapResult(await tenantApi.get<{ groups?: ContactGroup[] }>('/crm/contact-groups'), ({ groups = [] }) =>
    groups.toSorted((first, second) => first.groupName.localeCompare(second.groupName)),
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
