import { useQuery } from '@tanstack/react-query';
import { apiPath } from '../../core/api/apiPath.ts';
import { searchChange } from '../../core/api/findWritten.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import { Company, CompanyUpdateInput, type User } from '../../core/contracts/accounts.ts';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import { useVersionedForm } from '../../editing/forms/useVersionedForm.ts';
import { VersionedForm } from '../../editing/forms/VersionedForm.tsx';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import { useTexts } from '../../translations/useTexts.ts';

export function CompanyProfile({ user }: { readonly user: User }) {
  const { t } = useTexts();
  const { localOnly } = useOfflineData();
  const query = companyQuery(user.id);
  const company = useQuery({ ...query, enabled: !localOnly });
  return (
    <section className="panel">
      <h2>{t('companyAccounts.companySettingsTitle')}</h2>
      <p className="soft">{t('companyAccounts.companySettingsIntro')}</p>
      {company.data && <CompanyNameForm company={company.data} query={query} />}
      <QueryState query={company} />
    </section>
  );
}

function companyQuery(userId: string) {
  return readQuery(queryKeys.company(userId), apiPath`/company`, Company);
}

interface FormProps {
  readonly company: Company;
  readonly query: ReturnType<typeof companyQuery>;
}

function CompanyNameForm({ company, query }: FormProps) {
  const { t } = useTexts();
  const write = useServerWrite('company');
  const form = useVersionedForm({
    values: { name: company.name },
    version: company.version,
    contract: CompanyUpdateInput,
    keptAs: 'company-name',
    write,
    send: (input, then) =>
      write.mutate(
        serverWrite<CompanyUpdateInput>('PATCH', apiPath`/company`, input, searchChange(query)),
        then,
      ),
    replacesWhenRepeated: true,
  });
  const name = form.values.name.trim();
  return (
    <VersionedForm form={form} canSave={form.isEdited && name.length >= 2 && name !== company.name}>
      <TextField
        label={t('companyAccounts.companyName')}
        {...form.text('name')}
        required
        maxLength={200}
        autoComplete="organization"
      />
    </VersionedForm>
  );
}
