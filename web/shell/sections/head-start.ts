import { SECTION_STARTS_ID, type SectionStarts } from '#contract/app/section-starts.ts';
import { sendEarlyReads } from '#core/session/fetch/early-reads.ts';
import { readChoice } from '#core/storage/storage.ts';
import { linkedTab } from '../links/deep-link.ts';
import { phoneWidth } from '../phone/phone-width.ts';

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
  const tab = linkedTab(location);
  // `rpt:pnl` and its like are kinds of one section, whose names come from a list.
  const section = named(tab) ?? named(tab.replace(/:.*/, '')) ?? named('');
  if (!section) return;
  // The data first: its way is the longest, also where the code is kept on the device.
  const { firstReads, chosenRecord } = document.documentElement.dataset;
  const ofPage = section.readsAlone ? undefined : firstReads?.split(' ');
  const reads = new Set([...(ofPage ?? []), ...section.reads]);
  sendEarlyReads([...reads], chosenRecord ? readChoice(chosenRecord) : null);
  const needed = [...section.files, ...((phoneWidth.matches && section.homeFiles) || [])];
  files.filter((_file, place) => needed.includes(place)).forEach(preload);
}
