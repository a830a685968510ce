import { useMutation, useQuery, useQueryClient } from '@tanstack/react-query';
import { type FormEvent, useState } from 'react';
import { ApiError } from '../../core/api/ApiError.ts';
import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { apiFetch } from '../../core/api/serverClient.ts';
import { Company, type CompanyUpdateInput, type User } from '../../core/contracts/accounts.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import { useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import { useTexts } from '../../translations/useTexts.ts';

export function CompanyProfile({ user }: { readonly user: User }) {
  const { t } = useTexts();
  const cache = useQueryClient();
  const { localOnly } = useOfflineData();
  const queryKey = queryKeys.company(user.id);
  const company = useQuery({
    queryKey,
    queryFn: async ({ signal }) => Company.parse(await apiFetch(apiPath`/company`, { signal })),
    enabled: !localOnly,
  });
  // With the version that the name was written over, or a colleague's change would be lost without a word.
  const [edit, setEdit] = useState<CompanyUpdateInput>();
  const rename = useMutation({
    mutationFn: renameCompany,
    async onSuccess(renamed) {
      await cache.cancelQueries({ queryKey });
      cache.setQueryData(queryKey, renamed);
      setEdit(undefined);
      void cache.invalidateQueries({ queryKey: queryKeys.session() });
    },
    /** The administrator learns of the colleague's change; pressing once more is his decision to replace it. */
    async onError(error) {
      if (!(error instanceof ApiError) || error.status !== 409) return;
      const { data } = await company.refetch();
      if (data) setEdit((current) => current && { ...current, version: data.version });
    },
  });

  const name = edit?.name.trim() ?? '';
  const canSave = !rename.isPending && name.length >= 2 && name !== company.data?.name;

  function changeName(typed: string, loadedVersion: number) {
    setEdit((current) => ({ name: typed, version: current?.version ?? loadedVersion }));
  }

  function save(event: FormEvent) {
    event.preventDefault();
    if (edit) rename.mutate({ ...edit, name });
  }

  return (
    <section className="panel">
      <h2>{t('companyAccounts.companySettingsTitle')}</h2>
      <p className="soft">{t('companyAccounts.companySettingsIntro')}</p>
      {company.data ? (
        <form className="fields" onSubmit={save}>
          <TextField
            label={t('companyAccounts.companyName')}
            required
            minLength={2}
            maxLength={200}
            autoComplete="organization"
            value={edit?.name ?? company.data.name}
            onChange={({ target }) => changeName(target.value, company.data.version)}
          />
          <ErrorAlert error={rename.error} />
          {rename.isSuccess && !edit && (
            <p role="status" className="done-note">
              {t('saved')}
            </p>
          )}
          <div className="actions">
            <button type="submit" className="primary" disabled={!canSave}>
              {t(rename.isPending ? 'saving' : 'save')}
            </button>
          </div>
        </form>
      ) : (
        <ErrorAlert error={company.error} />
      )}
    </section>
  );
}

async function renameCompany(input: CompanyUpdateInput): Promise<Company> {
  return Company.parse(await apiFetch(apiPath`/company`, { method: 'PATCH', body: JSON.stringify(input) }));
}
