/*
 * Declares the collection of Teamwork tasks, keyed by taskId and indexed by project and source
 * entity.
 */
import type { TeamworkTask } from '#contract/teamwork/task.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

export const tasks = defineCollection<TeamworkTask, 'taskId'>({
  name: 'teamwork-tasks',
  module: 'teamwork',
  noun: 'task',
  idField: 'taskId',
  indexes: ['projectId', 'sourceEntityId'],
});
