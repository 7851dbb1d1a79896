/*
 * Draws the sign-up frame around the panel that the step signal selects. Each panel's buttons
 * change that signal through the flow module, and the page then redraws with the next title,
 * description and form. Typed values survive the swap of panels because they live in the
 * registration signal and not in the components.
 */
import { lang } from '#core/language.ts';
import { pageAddress } from '#core/session/landing/page-address.ts';
import { withRequestedPage } from '#core/session/landing/requested-page.ts';
import { AuthFrame } from '#shell/public/auth-frame.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Stepper } from '#ui/screen/stepper.tsx';
import { step } from './sign-up-flow.ts';
import { AccountStep, BusinessStep, ReviewStep } from './sign-up-steps.tsx';

/**
 * Keys must match the values of the step signal. Integer keys are listed in ascending order, which
 * gives the stepper its sequence.
 */
const panels = () => ({
  1: {
    name: WORDS.account(),
    title: lang('Create your account', 'Fungua akaunti yako'),
    description: lang('You will be the administrator of your company.', 'Utakuwa msimamizi wa kampuni yako.'),
    Panel: AccountStep,
  },
  2: {
    name: lang('Business', 'Biashara'),
    title: lang('About your business', 'Kuhusu biashara yako'),
    description: lang('As it is registered with BRELA and TRA.', 'Kama ilivyosajiliwa BRELA na TRA.'),
    Panel: BusinessStep,
  },
  3: {
    name: lang('Review', 'Hakiki'),
    title: lang('Check your details', 'Hakiki taarifa zako'),
    description: lang('You can change them later in the settings.', 'Unaweza kuzibadilisha baadaye kwenye mipangilio.'),
    Panel: ReviewStep,
  },
});

export function SignUpPage() {
  const { title, description, Panel } = panels()[step.value];
  const signInLink = (
    <>
      {lang('Already have an account?', 'Tayari una akaunti?')}{' '}
      <a href={withRequestedPage(pageAddress('/app-login/'))}>{lang('Sign in', 'Ingia')}</a>
    </>
  );

  // Steps count from 1 but the stepper's position from 0, so step 3 is passed as 2.
  return (
    <AuthFrame title={title} description={description} alternative={signInLink}>
      <Stepper steps={Object.values(panels()).map(({ name }) => name)} current={step.value - 1} />
      <Panel />
    </AuthFrame>
  );
}
