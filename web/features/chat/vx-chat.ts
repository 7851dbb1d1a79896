import type { TaskAssignment } from './host-page.ts';

export const VxChat = {
  start(): void {},
  openDmPicker: async (): Promise<void> => {},
  postTaskAssignment: (_assignment: TaskAssignment): object | null => null,
};
