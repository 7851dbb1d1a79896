/*
 * Shows the customer's projects as cards with progress, stages, photos and key figures. View loads
 * the list and wraps each card in a clickable area that opens the activity drawer, while the
 * buttons and figures inside open drawers of their own. Percentages, photo addresses and delivered
 * lines come from the project rules, so a card and its drawers agree. Nothing is changed here:
 * each click only hands the project on to a drawer.
 */
import { HardHat } from 'lucide-preact';
import type { ClientProject } from '#contract/customer-portal/mode-requests.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { Button } from '#ui/actions/button.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Progress } from '#ui/feedback/progress.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { StageTracker } from '#widgets/stage-tracker.tsx';
import { portal } from '../session/visit.ts';
import { withoutWithheld } from '../withheld-keys.ts';
import {
  openActivity,
  openCertificates,
  openDeliverables,
  openPhotos,
  openSnags,
  PROJECT_WORDS,
  projectStatuses,
} from './project-drawers.ts';
import { isDelivered, percentOfProject, photosOf } from './project-rules.ts';
import './projects-view.css';

/**
 * With 7 photos the strip shows 4 and then "+3"; with 4 or fewer there is no remainder. The whole
 * strip is one button, which opens the full list.
 */
const THUMBNAILS = 4;

function Figures(project: ClientProject) {
  const { contractValue, deliverables = [], certificates = [] } = project;
  const showActivity = () => openActivity(project);
  // With nothing to count, value is left out and the caption says so, instead of the card showing
  // a bare 0.
  const count = (total: number, caption: string) =>
    total > 0 ? { value: total, caption } : { caption: lang('none yet', 'bado hakuna') };
  // Counts finished lines against all lines: 3 of 8 at 100% or more reads "3 / 8". Partly
  // delivered lines add nothing.
  const delivered =
    deliverables.length > 0
      ? {
          value: `${deliverables.filter(isDelivered).length} / ${deliverables.length}`,
          caption: lang('complete', 'zimekamilika'),
        }
      : { caption: lang('none published', 'hazijatolewa') };
  // A missing contract value removes its card, while missing invoiced or paid amounts keep theirs
  // without a value. The three money cards have no drawer of their own, so they open the activity.
  return (
    <KpiStrip compact>
      {contractValue !== undefined && (
        <KpiCard
          label={PROJECT_WORDS.contract()}
          value={formatMoney(contractValue)}
          caption={lang('value', 'thamani')}
          onClick={showActivity}
        />
      )}
      <KpiCard label={PROJECT_WORDS.deliverables()} {...delivered} onClick={() => openDeliverables(project)} />
      <KpiCard
        label={PROJECT_WORDS.certificates()}
        {...count(certificates.length, lang('issued', 'vimetolewa'))}
        onClick={() => openCertificates(project)}
      />
      <KpiCard
        label={PROJECT_WORDS.photos()}
        {...count(photosOf(project).length, lang('from site diary', 'kutoka shajara ya eneo'))}
        onClick={() => openPhotos(project)}
      />
      <KpiCard
        label={PROJECT_WORDS.invoiced()}
        value={project.invoiced === undefined ? undefined : formatMoney(project.invoiced)}
        caption={lang('to date', 'hadi sasa')}
        onClick={showActivity}
      />
      <KpiCard
        label={PROJECT_WORDS.paid()}
        value={project.received === undefined ? undefined : formatMoney(project.received)}
        caption={lang('received', 'zimepokelewa')}
        onClick={showActivity}
      />
    </KpiStrip>
  );
}

function ProjectCard(project: ClientProject) {
  // The count decides whether the defects button appears, and is 0 when not sent. The rows
  // themselves are read only when the drawer opens.
  const { name, code, status, stages = [], openSnagCount = 0 } = project;
  // Undefined means nothing is scheduled, and a sentence takes the place of the bar. A project at
  // 0 still gets its bar, so the check must be against undefined and not for a falsy value.
  const percent = percentOfProject(project);
  const photos = photosOf(project);
  return (
    <Card
      title={name}
      description={code}
      icon={HardHat}
      actions={
        status && <Badge tone={status === 'completed' ? 'success' : 'info'}>{projectStatuses.label(status)}</Badge>
      }
    >
      {percent === undefined ? (
        <p class="muted">{lang('Nothing scheduled yet', 'Bado hakuna kilichopangwa')}</p>
      ) : (
        <Progress label={lang('Work done', 'Kazi iliyofanyika')} value={percent} detail={`${percent}%`} />
      )}
      <StageTracker stages={stages} onActivity={() => openActivity(project)} />
      {photos.length > 0 && (
        <button
          type="button"
          class="project-photos"
          aria-label={PROJECT_WORDS.photos()}
          onClick={() => openPhotos(project)}
        >
          {photos.slice(0, THUMBNAILS).map((address) => (
            <img key={address} src={address} alt="" loading="lazy" />
          ))}
          {photos.length > THUMBNAILS && `+${photos.length - THUMBNAILS}`}
        </button>
      )}
      <Figures {...project} />
      <Row justify="between">
        <Button variant="link" onClick={() => openActivity(project)}>
          {lang('View full activity →', 'Ona shughuli zote →')}
        </Button>
        {openSnagCount > 0 && (
          <Button size="small" onClick={() => openSnags(project)}>
            {lang(`${counted(openSnagCount, 'item')} being resolved`, `Kasoro ${openSnagCount} zinarekebishwa`)}
          </Button>
        )}
      </Row>
    </Card>
  );
}

/**
 * Clicks on the buttons bubble up to the card's wrapper, so without this check one press would
 * open both the button's drawer and the activity. closest also catches a press on something inside
 * a button, such as a thumbnail in the photo strip.
 */
const isBesideButtons = ({ target }: Event) => target instanceof Element && !target.closest('button, a');

export function View() {
  const projects = portal.useList('GET /portals/customer/projects', 'projects?');
  // Used only when the reply holds no rows; loading and failure are left to Loaded.
  const none = <EmptyState icon={HardHat}>{lang('You have no projects yet.', 'Bado huna miradi.')}</EmptyState>;
  return (
    <Loaded resource={projects}>
      {(rows) =>
        rows.length > 0
          ? withoutWithheld(rows).map((project) => (
              <div class="project-card" onClick={(event) => isBesideButtons(event) && openActivity(project)}>
                <ProjectCard {...project} />
              </div>
            ))
          : none
      }
    </Loaded>
  );
}
