/*
 * Serves the resource pool, the site diaries and the snags of projects. A route with a project in
 * its path opens that project first, and a route that names a diary entry or a snag reads the
 * record to learn which project to open. Resources belong to no project here, so their writes go
 * through `checkResource` instead. Diary photos arrive as data URLs, are stored as pictures, and
 * the entry keeps just their URLs.
 */
import { today } from '#contract/calendar-day.ts';
import {
  diaryInput,
  isOpenSnag,
  type ResourceInput,
  resourceInput,
  snagInput,
} from '#contract/teamwork/project-site.ts';
import { defineArea } from '#server/platform/area.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { storePicture } from '#server/platform/files.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { openProject, projectRights, requireRight } from './project-access.ts';
import { diaryEntries, nextInProject, resources, snags } from './project-records.ts';

/**
 * A rate may be set only by someone who may also see rates. The test is for undefined, so a rate
 * of 0 needs the second right too.
 */
function checkResource(context: MemberContext, { costRate }: ResourceInput): void {
  requireRight(context, 'manage_resources');
  if (costRate !== undefined) requireRight(context, 'view_cost');
}

/** A project's diary has one entry for each day. */
function freeDay(context: MemberContext, projectId: string, entryDate: string, diaryId?: string): string {
  // On creation `diaryId` is undefined, so an entry found on that day is refused. On an edit the
  // entry may find itself and pass: saving it on its own day works, while moving it to a day held
  // by another entry does not.
  const other = diaryEntries.findBy(context, { projectId, entryDate });
  if (other && other.diaryId !== diaryId)
    refuse(409, 'day_recorded', [
      'That day has an entry already. Edit it instead.',
      'Siku hiyo tayari ina rekodi. Ihariri badala yake.',
    ]);
  return entryDate;
}

function storePhotos(context: MemberContext, dataUrls: string[] = []): string[] {
  // The bytes are what follows the comma: `data:image/png;base64,AAAA` gives `AAAA`, which is
  // three bytes. A text without a comma yields an empty buffer.
  return dataUrls.map(
    (dataUrl) =>
      storePicture(context, { name: 'site-photo', bytes: Buffer.from(dataUrl.split(',')[1] ?? '', 'base64') }).url,
  );
}

export const siteArea = defineArea({
  modules: ['teamwork'],
  routes: [
    serve('GET /teamwork/resources', (context) => {
      const pool = resources.list(context);
      // The pool has no project, so the rights are asked for without one. Members without
      // `view_cost` get copies of the resources with `costRate` taken out.
      const seesCost = projectRights(context)().includes('view_cost');
      return { resources: seesCost ? pool : pool.map(({ costRate: _rate, ...resource }) => resource) };
    }),

    serve('POST /teamwork/resources', { body: resourceInput }, (context) => {
      checkResource(context, context.body);
      return reply(201, { resourceId: resources.insert(context, context.body).resourceId });
    }),

    serve('PUT /teamwork/resources/:resourceId', { body: resourceInput }, (context) => {
      checkResource(context, context.body);
      resources.update(context, context.params.resourceId, context.body);
      return { ok: true };
    }),

    serve('GET /teamwork/projects/:projectId/site-diary', (context) => {
      const { projectId } = openProject(context, context.params.projectId, 'view_diary');
      return { entries: diaryEntries.list(context, { projectId }, { orderBy: 'entryDate', descending: true }) };
    }),

    serve('POST /teamwork/projects/:projectId/site-diary', { body: diaryInput }, (context) => {
      const { projectId } = openProject(context, context.params.projectId, 'record_measurement');
      // The day is settled before the photos are stored, so a refused day leaves no pictures
      // behind. A missing or empty date means today.
      const entryDate = freeDay(context, projectId, context.body.entryDate || today());
      return reply(201, {
        entry: diaryEntries.insert(context, {
          ...context.body,
          projectId,
          entryDate,
          photos: storePhotos(context, context.body.photos),
        }),
      });
    }),

    serve('PUT /teamwork/site-diary/:diaryId', { body: diaryInput }, (context) => {
      // The project comes from the stored entry and not from the request, so the right is checked
      // on the project that the entry really belongs to.
      const {
        diaryId,
        projectId,
        entryDate: storedDay,
        photos: kept = [],
      } = diaryEntries.get(context, context.params.diaryId);
      openProject(context, projectId, 'record_measurement');
      // Without a date in the body the entry keeps its stored day, not today's.
      const entryDate = freeDay(context, projectId, context.body.entryDate || storedDay, diaryId);
      // New photos are added after the stored ones: two kept and one sent make three. Sending none
      // leaves the stored ones in place.
      return {
        entry: diaryEntries.update(context, diaryId, {
          ...context.body,
          entryDate,
          photos: [...kept, ...storePhotos(context, context.body.photos)],
        }),
      };
    }),

    serve('GET /teamwork/projects/:projectId/snags', (context) => {
      const { projectId } = openProject(context, context.params.projectId);
      return { snags: snags.list(context, { projectId }) };
    }),

    serve('POST /teamwork/projects/:projectId/snags', { body: snagInput }, (context) => {
      const { projectId } = openProject(context, context.params.projectId, 'record_measurement');
      const reference = nextInProject(context, projectId, 'SNG');
      // The project, the reference and the status follow the body in the spread, so a request
      // cannot set them itself.
      return reply(201, { snag: snags.insert(context, { ...context.body, projectId, reference, status: 'open' }) });
    }),

    serve('POST /teamwork/snags/:snagId/close', (context) => {
      const snag = snags.get(context, context.params.snagId);
      openProject(context, snag.projectId, 'record_measurement');
      // A snag that is no longer open is returned as it is, so closing it twice writes once.
      return { snag: isOpenSnag(snag) ? snags.update(context, snag.snagId, { status: 'closed' }) : snag };
    }),
  ],
});
