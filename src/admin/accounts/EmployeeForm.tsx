import { useState } from 'react';
import { z } from 'zod';
import { apiPath } from '../../core/api/apiPath.ts';
import { searchAllIn } from '../../core/api/findWritten.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import { EmployeeInput } from '../../core/contracts/accounts.ts';
import { useMediaQuery } from '../../core/platform/useMediaQuery.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import { useVersionedForm } from '../../editing/forms/useVersionedForm.ts';
import { VersionedForm } from '../../editing/forms/VersionedForm.tsx';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { NewPasswordFields } from '../NewPasswordFields.tsx';
import { accountsQuery } from './accountsQuery.ts';

const emptyForm = { name: '', login: '', email: '', password: '', confirmation: '' };
const TypedEmployee = EmployeeInput.extend({ confirmation: z.string() });

/** Creates an account with a temporary password, which the administrator passes on to the employee. */
export function EmployeeForm() {
  const { t } = useTexts();
  const write = useServerWrite('account');
  const form = useVersionedForm({
    values: emptyForm,
    contract: TypedEmployee,
    keptAs: 'new-employee',
    secrets: ['password', 'confirmation'],
    write,
    send({ confirmation, ...input }, then) {
      const { login, name } = input;
      const outcome = searchAllIn(accountsQuery(login), (row) => row.login === login && row.name === name);
      write.mutate(serverWrite<EmployeeInput>('POST', apiPath`/company/employees`, input, outcome), then);
    },
    nameOfCreated: ({ name }) => name,
  });
  const { password, confirmation } = form.values;
  const isConfirmed = confirmation === password;
  // On narrow screens the form is above the list. It starts folded there, so that the list is visible immediately.
  const isBesideList = useMediaQuery('(min-width: 1200px)');
  const [startsOpen] = useState(form.isEdited);

  return (
    <CollapsibleSection
      open={isBesideList || startsOpen}
      title={<h2>{t('companyAccounts.createEmployeeTitle')}</h2>}
    >
      <p className="soft">{t('companyAccounts.autoAccessInfo')}</p>
      <VersionedForm
        form={form}
        canSave={confirmation !== '' && isConfirmed}
        saveLabel={t('companyAccounts.createEmployeeButton')}
        savedText={t('userCreated')}
      >
        <TextField label={t('name')} {...form.text('name')} maxLength={100} autoComplete="off" />
        <TextField
          label={t('companyAccounts.loginLabel')}
          hint={t('companyAccounts.loginHint')}
          {...form.text('login')}
          maxLength={100}
          autoComplete="off"
          autoCapitalize="none"
          spellCheck={false}
        />
        <TextField
          label={t('companyAccounts.emailOptional')}
          {...form.text('email')}
          type="email"
          maxLength={254}
          autoComplete="off"
        />
        <NewPasswordFields
          password={form.text('password')}
          confirmation={form.text('confirmation')}
          hint={t('passwordHint')}
          isMistyped={confirmation !== '' && !isConfirmed}
        />
      </VersionedForm>
    </CollapsibleSection>
  );
}
