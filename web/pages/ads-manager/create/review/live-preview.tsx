/*
 * Draws a mock-up of the ad as it would look on one of the draft's targets, with tabs to switch
 * when there is more than one view. The views are worked out from the draft on each render, so the
 * component's own state holds just the last tab picked. The view shown is that pick, then the
 * first view of the platform in `draft.copyTab`, then the first view there is.
 */
import { useState } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { Stack } from '#ui/screen/layout.tsx';
import { Tabs } from '#ui/screen/tabs.tsx';
import { AdMockUp, type Frame, frameOn } from '../../preview/ad-mock-up.tsx';
import { creativeFor } from '../draft/creative.ts';
import type { LoadedDraft } from '../draft/draft.ts';
import { networks } from '../draft/goals.ts';
import { isCarousel, type Target, targetsOf } from '../draft/targets.ts';
import type { OfFlow } from '../flow.ts';
import { targetName } from './plan-rules.ts';

interface View {
  label: string;
  target: Target;
  frame: Frame;
}

function viewsOf(draft: LoadedDraft): View[] {
  const views = targetsOf(draft).flatMap((target): View[] => {
    // A platform label alone would be the same for several channels, so a `multi` target goes by
    // its channel label.
    const label = target.multi ? networks.label(target.channel) : targetName(target);
    const main = { label, target, frame: frameOn(target.platform, target.channel) };
    return target.platform === 'meta' && !isCarousel(draft)
      ? [main, { label: 'Stories', target, frame: 'story' }]
      : [main];
  });
  // Labels double as tab values and must be unique. Two accounts with the same platform and
  // channel give the same label, and the first one stands for both.
  return views.filter((view, index) => views.findIndex(({ label }) => label === view.label) === index);
}

/** Shows the platform whose words are being written, until another is chosen here. */
export function LivePreview({ flow: { draft }, isWriting }: OfFlow & { isWriting: boolean }) {
  const [chosen, setChosen] = useState({ label: '', whileWriting: '' });
  const views = viewsOf(draft);
  // A pick counts only while `copyTab` is what it was at the time of the click. Moving on to
  // another platform's words drops it without any reset.
  const picked = views.find(({ label }) => label === chosen.label && chosen.whileWriting === draft.copyTab);
  const view = picked ?? views.find(({ target }) => target.platform === draft.copyTab) ?? views[0];
  if (!view) return null;
  const { platform } = view.target;
  const creative = creativeFor(draft, view.target);
  const headline = creative.headline || (isWriting ? lang('Your headline', 'Kichwa chako') : '');
  return (
    <Stack gap="small">
      {views.length > 1 && (
        <Tabs
          label={lang('Preview', 'Mwonekano')}
          options={views.map(({ label }) => ({ value: label, label }))}
          value={view.label}
          onChange={(label) => setChosen({ label, whileWriting: draft.copyTab })}
        />
      )}
      <AdMockUp
        platform={platform}
        frame={view.frame}
        advertiser={(platform === 'meta' && draft.pageName) || draft.companyName || draft.name}
        creative={{ ...creative, headline }}
        library={draft.library}
      />
    </Stack>
  );
}
