import { signal } from '@preact/signals';

/** Known once the server has refused the member, who then sees only the overview, which says whom to ask. */
export const isClosedToMember = signal(false);
