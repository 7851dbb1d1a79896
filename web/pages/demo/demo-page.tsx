/*
 * Shows the business overview with sample figures to a visitor without an account. The header's
 * links to sign in and register work as usual, while links and downloads among the figures only
 * bring up a notice. The figures are made once and passed to the same overview component that the
 * real dashboard uses, so the demo needs no data of its own from a server.
 */
import { useState } from 'preact/hooks';
import { lang, toggleLang } from '#core/language.ts';
import { BusinessOverview } from '#features/business-overview/business-overview.tsx';
import { Button, LinkButton } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { FilterSelect } from '#ui/screen/filter-select.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { sampleBusiness } from './sample-business.ts';
import './demo-page.css';

const NOTICE_MS = 2800;
/**
 * Made when the module loads, so that every render shares the same figures. Their dates count back
 * from that day.
 */
const sources = sampleBusiness();

function showDemoToast(
  message = lang(
    '🔒 Demo mode — sign up to use this feature',
    '🔒 Hili ni onyesho — jisajili ili kutumia kipengele hiki',
  ),
) {
  toast(message, 'info', { duration: NOTICE_MS });
}

/** Every link among the figures leads to a page that needs an account. */
function stopLinks(event: MouseEvent) {
  // A click may land on an icon or a word inside a link, so closest looks upwards for the anchor.
  // Clicks elsewhere pass through untouched.
  if (!(event.target instanceof Element && event.target.closest('a'))) return;
  event.preventDefault();
  showDemoToast(
    lang(
      '🔒 Demo mode — sign up free to use this feature',
      '🔒 Hili ni onyesho — jisajili bure ili kutumia kipengele hiki',
    ),
  );
}

function BranchFilter() {
  // Kept only here: choosing a branch changes the filter's own value and leaves the sample figures
  // as they are.
  const [branch, setBranch] = useState('all');
  const options = [
    { value: 'all', label: lang('All Branches', 'Matawi Yote') },
    ...['Dar es Salaam', 'Arusha'].map((name) => ({ value: name, label: name })),
  ];
  // Controlled by the state above, so the select shows the choice just as the real one would.
  return (
    <FilterSelect
      id="branch-filter"
      label={lang('Branch filter', 'Chuja kwa tawi')}
      options={options}
      value={branch}
      onChange={setBranch}
    />
  );
}

export function DemoPage() {
  // The click handler sits on main and catches clicks as they bubble up, which leaves the header's
  // links working. onDownload is wrapped in a function so that the download type is not taken for
  // the toast's message.
  return (
    <>
      <header class="demo-bar">
        <Row>
          <img src="/icon.svg" alt="" width="28" height="28" />
          <strong>Vexla Business</strong>
          <Badge tone="accent">{lang('Demo', 'Onyesho')}</Badge>
        </Row>
        <Row>
          <Button variant="ghost" onClick={toggleLang}>
            {lang('Kiswahili', 'English')}
          </Button>
          <LinkButton href="/login/">{lang('Sign in', 'Ingia')}</LinkButton>
          <LinkButton variant="primary" href="/register/">
            {lang('Sign up free', 'Jisajili bure')}
          </LinkButton>
        </Row>
      </header>
      <main class="demo-content" onClick={stopLinks}>
        <Screen
          title={WORDS.dashboard()}
          description={lang(
            'Sample figures of an invented hardware shop.',
            'Takwimu za mfano za duka la kubuni la vifaa vya ujenzi.',
          )}
          controls={<BranchFilter />}
        >
          <BusinessOverview sources={sources} onDownload={() => showDemoToast()} />
        </Screen>
      </main>
    </>
  );
}
