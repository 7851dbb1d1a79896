/*
 * Draws the clearing jobs as cards on a board with one column for each stage. The column comes
 * from boardColumn, and a click opens the job. Each card also shows the job's own status, since
 * several statuses share a column.
 */
import { lang } from '#core/language.ts';
import { StageBoard } from '#ui/display/stage-board.tsx';
import { label, statusLook } from '../../register/display.ts';
import { openRecord } from '../../register/openers.ts';
import { rowsOf } from '../../register/records.ts';
import { boardColumn } from './job-rules.ts';

/**
 * Listed in the order of the work. These ids must match what boardColumn returns.
 */
const STAGES = ['draft', 'documents', 'customs', 'released', 'delivered', 'completed'];

export function JobBoard() {
  return (
    <StageBoard
      label={lang('Jobs by stage', 'Kazi kwa hatua')}
      stages={STAGES.map((id) => ({ id, label: label(id), tone: statusLook(id).tone }))}
      cards={rowsOf('clearing_job')}
      cardsAtFirst={4}
      cardKey={(job) => job.clearingJobId}
      stageOf={boardColumn}
      onOpen={(job) => openRecord('clearing_job', job.clearingJobId)}
      empty={lang('No records', 'Hakuna rekodi')}
      drawCard={(job) => (
        <>
          <strong>{job.jobNumber}</strong>
          <div>{job.clientName}</div>
          <small class="muted">{label(job.status)}</small>
        </>
      )}
    />
  );
}
