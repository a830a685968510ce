import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { ApiError } from '../../core/api/ApiError.ts';
import { apiPath, joinPaths, withQuery } from '../../core/api/apiPath.ts';
import type { PrepareSearch } from '../../core/api/findWritten.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import { type ImportEntry, ImportEntryPage } from '../../core/contracts/importEntries.ts';
import { EntryMergeInput } from '../../core/contracts/recognition.ts';
import { PagedSelect } from '../../core/ui/PagedSelect.tsx';
import { TextArea } from '../../core/ui/TextArea.tsx';
import { useVersionedForm } from '../../editing/forms/useVersionedForm.ts';
import { VersionedForm } from '../../editing/forms/VersionedForm.tsx';
import { isReason } from '../../editing/reason/isReason.ts';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { type DraftPlace, entryQuery } from '../draft/importEntries.ts';
import { analysisPath } from '../workspace/analysisPath.ts';
import { entryLabel } from './entryLabel.ts';

interface Props {
  readonly projectId: string;
  readonly runId: string;
  /** The entry that is kept. */
  readonly entry: ImportEntry;
  readonly onCancel: () => void;
  readonly onMerged: () => void;
}

const MergeForm = EntryMergeInput.pick({ secondaryId: true, reason: true });

/** Merges two entries that describe the same object. */
export function MergeDuplicatesDialog({ projectId, runId, entry, onCancel, onMerged }: Props) {
  const { t } = useTexts();
  const [page, setPage] = useState(1);
  const place = { projectId, revisionId: entry.revisionId };
  const runPath = analysisPath(projectId, runId);
  const path = withQuery(joinPaths(runPath, apiPath`/entries`), { page, objectType: entry.objectType });
  const query = useQuery({
    ...readQuery(queryKeys.analysis(projectId, path), path, ImportEntryPage),
    placeholderData: keepPreviousData,
  });
  const items = query.data?.items.filter(({ id }) => id !== entry.id);
  // Both entries are fetched, so that the merge is sent with their current versions.
  const { data: primary = entry } = useQuery(entryQuery(place, entry.id));

  const write = useServerWrite('recognition');
  const form = useVersionedForm({
    values: { secondaryId: '', reason: '' },
    contract: MergeForm,
    keptAs: `entry-merge:${entry.id}`,
    write,
    send: (body, then) => {
      if (!secondary) return;
      const versions = { primaryVersion: primary.version, secondaryVersion: secondary.version };
      const input = { ...body, ...versions, primaryId: entry.id };
      const search = searchMerge({ projectId, revisionId: secondary.revisionId }, secondary.id);
      write.mutate(
        serverWrite<EntryMergeInput>('POST', joinPaths(runPath, apiPath`/merge`), input, search),
        then,
      );
    },
    onSaved: onMerged,
  });
  const { secondaryId, reason } = form.values;
  const { data: secondary = items?.find(({ id }) => id === secondaryId) } = useQuery({
    ...entryQuery(place, secondaryId || 'none'),
    enabled: secondaryId !== '',
  });
  return (
    <VersionedForm
      form={form}
      keepsInputOnCancel
      dialog={{ title: t('recognition.merge'), onClose: onCancel }}
      saveLabel={t('recognition.merge')}
      canSave={secondary !== undefined && isReason(reason)}
    >
      <p>{t('recognition.mergeHint')}</p>
      <p>
        <b>{entryLabel(entry)}</b>
      </p>
      <PagedSelect
        label={t('recognition.target')}
        noneLabel="—"
        query={{ ...query, data: query.data && { ...query.data, items: items ?? [] } }}
        page={page}
        onPage={setPage}
        value={secondaryId}
        onChange={(id) => form.change({ secondaryId: id })}
        chosenName={secondary && entryLabel(secondary)}
        describe={entryLabel}
      />
      <label>
        {t('editing.reason')}
        <TextArea {...form.text('reason')} rows={2} maxLength={4000} required />
      </label>
    </VersionedForm>
  );
}

/** Finds out after a lost answer whether the entries were merged: then the second one no longer exists. */
function searchMerge(place: DraftPlace, secondaryId: string): PrepareSearch {
  return async (cache) => async () => {
    try {
      await cache.fetchQuery({
        ...entryQuery(place, secondaryId),
        staleTime: 0,
        retry: false,
        networkMode: 'always',
      });
      return undefined;
    } catch (error) {
      if (error instanceof ApiError && error.code === 'NOT_FOUND') return {};
      throw error;
    }
  };
}
