import { lang } from '#core/language.ts';
import { Text } from '#ui/display/text.tsx';

/** Stands where an administrator has the form or its button: the server would refuse anybody else. */
export function AdministratorSetsUp() {
  return (
    <Text tone="neutral" block>
      {lang('An administrator sets this up.', 'Msimamizi ndiye huweka mipangilio hii.')}
    </Text>
  );
}
