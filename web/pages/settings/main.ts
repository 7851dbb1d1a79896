import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import { startModulePage } from '#shell/start-module-page.tsx';
import { openRequestedSection, purgeUnscopedSettings } from './frame/arrival.ts';
import { settingsSections } from './sections.ts';

startModulePage({
  module: 'settings',
  title: () => lang('Settings', 'Mipangilio'),
  sections: settingsSections,
  // An outside sign-in comes back to `?section=backups`.
  recordOpeners: { section: showSection },
  onReady() {
    purgeUnscopedSettings();
    openRequestedSection();
  },
});
