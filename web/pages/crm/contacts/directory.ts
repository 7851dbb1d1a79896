/*
 * Creates the one contact directory state that its importers share.
 */
import { createContactDirectory } from '#widgets/contact-directory/directory-state.ts';

export const directory = createContactDirectory();
