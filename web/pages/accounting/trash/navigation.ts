/*
 * Registers the Trash section, whose screen code is imported when view is called. Its firstReads
 * are the lists that the screen shows: documents, payments and customers.
 */
import { Trash2 } from 'lucide-preact';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';
import { WORDS } from '#ui/common-words.ts';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'trash',
      label: WORDS.trash,
      icon: Trash2,
      view: () => import('./trash.tsx'),
      firstReads: [
        '/accounting/invoices/trash?tenantId=:tenant',
        '/accounting/payment-trash?tenantId=:tenant',
        '/accounting/customer-trash?tenantId=:tenant',
      ],
      keywords: ['deleted', 'restore', 'zilizofutwa'],
    },
  ],
};
