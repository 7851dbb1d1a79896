/** For a form that goes on to another page once it is saved, which would take a toast with it. */
export const readWarning = (warning: string): Promise<void> =>
  import('../overlay/questions.tsx').then(
    ({ vxAlert }) => vxAlert(warning),
    () => {},
  );
