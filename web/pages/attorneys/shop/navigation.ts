/*
 * Declares the legal shop section and the action that starts a new client request. The section
 * names that action by its key, 'diy-job', so the two must match. Screen and form are both
 * imported on demand.
 */
import { FilePlus, Store } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'diy',
      label: () => lang('Legal shop', 'Duka la sheria'),
      icon: Store,
      createAction: 'diy-job',
      view: () => import('./shop-screen.tsx'),
      firstReads: ['/attorneys/public-sites', '/attorneys/doc-jobs'],
    },
  ],
  actions: {
    'diy-job': {
      label: () => lang('New client request', 'Ombi jipya la mteja'),
      icon: FilePlus,
      linkable: true,
      run: async () => void (await import('./job-form.tsx')).openJobForm(),
    },
  },
};
