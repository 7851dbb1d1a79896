import { announceChanges, follow } from '#core/changes.ts';
import { contactGroups } from '#widgets/contact-directory/contact-groups.ts';
import { createContactDirectory } from '#widgets/contact-directory/directory-state.ts';

export const directory = createContactDirectory({ onChange: () => announceChanges('/crm') });

follow(directory.page, '/crm/contacts');
follow(contactGroups, '/crm/contact-groups');
