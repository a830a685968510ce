import { hashKey, useQueryClient } from '@tanstack/react-query';
import { apiPath } from '../../core/api/apiPath.ts';
import { searchChange } from '../../core/api/findWritten.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import { CloudConfig, type CloudConfigInput } from '../../core/contracts/cloudStorage.ts';
import { tryAnswer } from '../../core/contracts/readAnswer.ts';
import { useVersionedForm } from '../../editing/forms/useVersionedForm.ts';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { cloudConfigQuery } from './cloudConfigQuery.ts';
import { accountOfSecrets, CloudSave, fillFields, noSecrets } from './cloudFields.ts';
import type { CloudOutcomes } from './useCloudOutcomes.ts';

export type CloudForm = ReturnType<typeof useCloudForm>;

const secretNames = Object.keys(noSecrets) as (keyof typeof noSecrets)[];

export function useCloudForm(config: CloudConfig, outcomes: CloudOutcomes) {
  const { t } = useTexts();
  const cache = useQueryClient();
  const write = useServerWrite('cloud', { onAnswer: showSaved });

  /** Shows the settings from the answer, even if they can't be refetched. */
  async function showSaved(answer: unknown) {
    const saved = tryAnswer(CloudConfig, answer);
    if (saved.success) {
      await cache.cancelQueries({ queryKey: queryKeys.cloudConfig() });
      cache.setQueryData(queryKeys.cloudConfig(), saved.data);
    }
  }

  const form = useVersionedForm({
    values: fillFields(config),
    version: config.version,
    contract: CloudSave,
    keptAs: 'cloud-config',
    secrets: secretNames,
    write,
    send(body, then) {
      const path = apiPath`/cloud/config`;
      const search = searchSaved(body);
      write.mutate(serverWrite<CloudConfigInput>('PUT', path, body, search, { versionOf: path }), {
        ...then,
        onSuccess(answer) {
          then.onSuccess(answer);
          outcomes.tell(t('cloudStorage.savedSuccess'));
        },
        onError(error) {
          then.onError(error);
          outcomes.tellFailure(error);
        },
        onExplained: outcomes.tellFailure,
      });
    },
  });
  return {
    ...form,
    reload() {
      const account = accountOfSecrets(form.values);
      form.reload();
      if (account) form.change(account);
      outcomes.clear();
    },
  };
}

/**
 * Finds out whether a save was stored. The server never returns secrets, so they can't be compared. Instead, a
 * newer version with the same other settings counts as the user's own save.
 */
function searchSaved({ version, credentials, ...settings }: CloudConfigInput) {
  const typed = hashKey([fillFields(settings)]);
  return searchChange(
    cloudConfigQuery(),
    (config) => config.version > version && hashKey([fillFields(config)]) === typed,
  );
}
