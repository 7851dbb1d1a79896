import { signal } from '@preact/signals';
import { activeSection, sectionQuery, showSection } from '#core/page-navigation.ts';
import { type CaseLink, caseQuery, linkedCase, olderSection } from './case-link.ts';

/** The case file on show, over whatever section it was opened from. */
export const openedCase = signal<CaseLink>();

function show(link: CaseLink | undefined): void {
  openedCase.value = link;
  if (link) void import('./case-file/case-file.tsx').then((file) => file.showCaseFile());
}

/** Entering a case adds a step to the history; another tab or another case takes its place. */
export function openCase(matterId: string, tab = 'overview'): void {
  const address = caseQuery(location.search, { matterId, tab });
  if (openedCase.peek()) history.replaceState(history.state, '', address);
  else history.pushState({ vxBack: true }, '', address);
  show({ matterId, tab });
}

export function leaveCase(): void {
  if (openedCase.peek()) showSection(activeSection.peek());
}

/** Opens and closes the case file as links and the browser's history move the address. */
export function followCaseLinks(): void {
  const older = linkedCase(location) ? undefined : olderSection(location.search);
  if (older) showSection(...older);
  sectionQuery.subscribe(() => show(linkedCase(location)));
}
