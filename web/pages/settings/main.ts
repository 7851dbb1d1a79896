/*
 * Starts the settings page with its sections, and once it is ready clears unscoped settings before
 * opening the section that was asked for.
 */
import { showSection } from '#core/page-navigation.ts';
import { startModulePage } from '#shell/start-module-page.tsx';
import { WORDS } from '#ui/common-words.ts';
import { openRequestedSection, purgeUnscopedSettings } from './frame/arrival.ts';
import { settingsSections } from './sections.ts';

startModulePage({
  module: 'settings',
  title: WORDS.settings,
  sections: settingsSections,
  // An outside sign-in comes back to `?section=backups`.
  recordOpeners: { section: showSection },
  onReady() {
    purgeUnscopedSettings();
    openRequestedSection();
  },
});
