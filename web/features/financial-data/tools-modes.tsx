import { lang } from '#core/language.ts';
import { hasAppAccess } from '#core/session/landing/access.ts';
import { pageAddress } from '#core/session/landing/page-address.ts';
import { SegmentedLinks } from '#ui/screen/tabs.tsx';

/** The switch between the two pages of the Tools app, for a member who may open both. */
export function ToolsModes() {
  if (!hasAppAccess('reporting') || !hasAppAccess('ai_cpa')) return null;
  const mode = (path: string, label: string) => ({
    href: pageAddress(path),
    label,
    current: location.pathname.startsWith(path),
  });
  return (
    <SegmentedLinks
      label={lang('Tools', 'Zana')}
      links={[mode('/reporting/', lang('Reporting', 'Ripoti')), mode('/ai-cpa/', 'AI CPA')]}
    />
  );
}
