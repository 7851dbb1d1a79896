/*
 * Turns the first two figures of the shown workspace into the home headline and pill. Without a
 * workspace the headline keeps a default label and both values stay undefined.
 */
import { TrendingUp } from 'lucide-preact';
import type { HomeFigures } from '#shell/page-declaration.ts';
import { serverWords } from '../server-words.ts';
import { shownWorkspace } from './workspace-view.ts';

export function figures(): HomeFigures {
  const workspace = shownWorkspace();
  const [first, second] = typeof workspace === 'object' ? workspace.kpis : [];
  return {
    headline: { label: serverWords(first?.label ?? 'Active Farmers'), value: first?.value },
    pill: { label: second ? serverWords(second.label) : '', value: second?.value, tone: 'pos', icon: TrendingUp },
  };
}
