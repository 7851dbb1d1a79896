import { SECTION_STARTS_ID, type SectionStarts } from '#contract/app/section-starts.ts';
import { sendEarlyReads } from '#core/session/fetch/early-reads.ts';
import { linkedTab } from '../links/deep-link.ts';

function preload(file: string): void {
  const kind = file.endsWith('.css') ? { rel: 'preload', as: 'style' } : { rel: 'modulepreload' };
  document.head.append(Object.assign(document.createElement('link'), kind, { crossOrigin: '', href: `/${file}` }));
}

/** Asks for the code and the data of the section that the address names, long before the page's script could. */
export function startNamedSection(): void {
  const table = document.getElementById(SECTION_STARTS_ID)?.textContent;
  if (!table) return;
  const { files, sections }: SectionStarts = JSON.parse(table);
  const named = (name: string) => sections.find(({ names }) => names.includes(name));
  const section = named(linkedTab(location)) ?? named('');
  if (!section) return;
  files.filter((_file, place) => section.files.includes(place)).forEach(preload);
  const readsOfPage = document.documentElement.dataset.firstReads?.split(' ') ?? [];
  sendEarlyReads([...readsOfPage, ...section.reads]);
}
