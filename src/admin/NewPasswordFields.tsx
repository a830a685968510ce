import type { ComponentProps } from 'react';
import { TextField } from '../core/ui/TextField.tsx';
import { useTexts } from '../translations/useTexts.ts';

/** The properties that `form.text` returns. */
type Input = Pick<ComponentProps<typeof TextField>, 'name' | 'value' | 'onChange' | 'aria-invalid'>;

interface Props {
  readonly password: Input;
  readonly confirmation: Input;
  readonly hint: string;
  /** Whether the new password replaces an existing one. */
  readonly isReplacement?: boolean;
  /** Whether the two passwords differ. Only set by forms that report this while the user is still typing. */
  readonly isMistyped?: boolean;
  readonly testIds?: readonly [password: string, confirmation: string];
}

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
