import type { ComponentProps } from 'react';
import { TextField } from '../core/ui/TextField.tsx';
import { useTexts } from '../translations/useTexts.ts';

/** What `form.text` gives. */
type Input = Pick<ComponentProps<typeof TextField>, 'name' | 'value' | 'onChange' | 'aria-invalid'>;

interface Props {
  readonly password: Input;
  readonly confirmation: Input;
  readonly hint: string;
  /** Takes the place of one that there is. */
  readonly isReplacement?: boolean;
  /** Where the form waits for the two to be equal, it says so at once. */
  readonly isMistyped?: boolean;
  readonly testIds?: readonly [password: string, confirmation: string];
}

/** A password to be, typed twice. */
export function NewPasswordFields(props: Props) {
  const { password, confirmation, hint, isReplacement = false, isMistyped = false, testIds = [] } = props;
  const { t } = useTexts();
  const secret = { type: 'password', autoComplete: 'new-password' } as const;
  return (
    <>
      <TextField
        label={t(isReplacement ? 'newPassword' : 'password')}
        hint={hint}
        {...password}
        {...secret}
        data-testid={testIds[0]}
      />
      <TextField
        label={t(isReplacement ? 'companyAccounts.confirmNewPassword' : 'staff.confirm')}
        hint={isMistyped ? t('errors.PASSWORDS_DO_NOT_MATCH') : undefined}
        {...confirmation}
        {...secret}
        aria-invalid={isMistyped || confirmation['aria-invalid']}
        data-testid={testIds[1]}
      />
    </>
  );
}
