import type { UseMutationResult } from '@tanstack/react-query';
import { NewPasswordFields } from '../../admin/NewPasswordFields.tsx';
import { CompanyRegistrationInput } from '../../core/contracts/accounts.ts';
import { TextField } from '../../core/ui/TextField.tsx';
import { useVersionedForm } from '../../editing/forms/useVersionedForm.ts';
import { VersionedForm } from '../../editing/forms/VersionedForm.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { AuthErrorMessage } from './AuthErrorMessage.tsx';

const emptyForm = { companyName: '', adminName: '', login: '', email: '', password: '', confirmPassword: '' };

interface Props {
  readonly request: UseMutationResult<void, Error, CompanyRegistrationInput>;
}

export function CompanyRegistrationForm({ request }: Props) {
  const { t } = useTexts();
  const form = useVersionedForm({
    values: emptyForm,
    contract: CompanyRegistrationInput,
    // Without a signed-in user, a draft would have no owner.
    keptAs: undefined,
    write: request,
    send: request.mutate,
  });
  return (
    <div className="registration">
      <header>
        <p className="eyebrow">{t('companyAccounts.registerTag')}</p>
        <h1>{t('companyAccounts.registerHeading')}</h1>
        <p className="soft">{t('companyAccounts.registerIntro')}</p>
      </header>
      <VersionedForm
        form={form}
        saveLabel={t('companyAccounts.registerCompany')}
        saveTestId="register-submit"
        showError={(error) => <AuthErrorMessage error={error} />}
      >
        <TextField
          label={t('companyAccounts.companyName')}
          {...form.text('companyName')}
          maxLength={200}
          autoComplete="organization"
          data-testid="register-company-name"
        />
        <TextField
          label={t('companyAccounts.adminNameOptional')}
          {...form.text('adminName')}
          maxLength={100}
          autoComplete="name"
          data-testid="register-admin-name"
        />
        <TextField
          label={t('companyAccounts.adminLogin')}
          hint={t('companyAccounts.loginHint')}
          {...form.text('login')}
          maxLength={100}
          autoComplete="username"
          autoCapitalize="none"
          spellCheck={false}
          data-testid="register-login"
        />
        <TextField
          label={t('email')}
          {...form.text('email')}
          type="email"
          maxLength={254}
          autoComplete="email"
          data-testid="register-email"
        />
        <NewPasswordFields
          password={form.text('password')}
          confirmation={form.text('confirmPassword')}
          hint={t('companyAccounts.passwordMinHint')}
          testIds={['register-password', 'register-confirm-password']}
        />
      </VersionedForm>
      <p className="soft">{t('companyAccounts.employeeNote')}</p>
    </div>
  );
}
