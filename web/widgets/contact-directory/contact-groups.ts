/*
 * Holds the contact groups in one resource for the whole module, and turns them into select
 * options for the directory and the import dialog.
 */
import { follow } from '#core/requests/changes.ts';
import { mapResult } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { companyData } from '#core/session/company-data.ts';
import type { Option } from '#ui/form/options/options.ts';

/**
 * The id replaces an empty name before sorting, so such a group is sorted and shown by its id.
 */
export const contactGroups = follow(
  createResource(async () =>
    mapResult(await companyData.rows('GET /crm/contact-groups', 'groups?'), (groups) =>
      groups
        .map((group) => ({ ...group, groupName: group.groupName || group.groupId }))
        .toSorted((first, second) => first.groupName.localeCompare(second.groupName)),
    ),
  ),
  '/crm',
);

/** Every group with its size, after an option for none. */
export function groupOptions(noneLabel: string): Option[] {
  // Until the groups have loaded, the list is just the option for none.
  const groups = (contactGroups.data ?? []).map(({ groupId, groupName, memberCount = 0 }) => ({
    value: groupId,
    label: `${groupName} (${memberCount})`,
  }));
  return [{ value: '', label: noneLabel }, ...groups];
}
