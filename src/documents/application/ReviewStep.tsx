import { hashKey, useQuery, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { LONG_REQUEST_TIMEOUT_MS } from '../../core/api/requestTimeout.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type { VersionInput } from '../../core/contracts/fields.ts';
import {
  APPLICATION_FILTERS,
  APPLICATION_KINDS,
  type ApplicationItem,
  ApplicationPreview,
  type ImportApplication,
} from '../../core/contracts/importApplication.ts';
import { readAnswer } from '../../core/contracts/readAnswer.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { FilterSelect } from '../../core/ui/FilterSelect.tsx';
import { GatedButton } from '../../core/ui/GatedButton.tsx';
import { PagedList } from '../../core/ui/PagedList.tsx';
import { useHeldWhileDirty } from '../../editing/forms/useHeldWhileDirty.ts';
import { DecisionButton } from '../../editing/reason/DecisionButton.tsx';
import { SharedReasonField } from '../../editing/reason/SharedReasonField.tsx';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import type { DocumentFocus } from '../workspace/useDocumentFocus.ts';
import { useListWithOpen } from '../workspace/useListWithOpen.ts';
import { confirmInSlices, confirmItems, itemQuery } from './changeItems.ts';
import { nameKind } from './describeValues.ts';
import { ItemRow } from './ItemRow.tsx';
import { isShownIn } from './importSteps.ts';
import type { ImportWork } from './useImportWork.ts';

interface Props {
  readonly work: ImportWork;
  readonly data: ImportApplication;
  readonly focus: DocumentFocus;
}

/** Lists the proposed objects or connections. The user corrects and confirms them, and selects which to import. */
export function ReviewStep({ work, data, focus }: Props) {
  const { t } = useTexts();
  const { path, query, step, kind, reviewed } = work;
  const { version, status } = data.application;
  // A half-written correction stays on the screen, even if a colleague applies the import in the meantime.
  const isDraft = useHeldWhileDirty(status, path) === 'DRAFT';
  const items = data.items.filter((item) => isShownIn(step, kind, item));
  const last = useLastReviewed(work, items);
  const list = useListWithOpen({ ...query, data: { items, total: data.total } }, reviewed?.item ?? last);
  const preview = useServerWrite('importApplication');

  /** Returns why the preview isn't possible yet, or undefined if it is. */
  function missingStep() {
    if (!isDraft) return t(`importApplication.states.${status}`);
    if (data.stale) return t('importApplication.errors.IMPORT_SOURCE_STALE');
    return reviewed ? t('documents.finishFirst') : undefined;
  }

  return (
    <>
      <ItemFilter work={work} />
      {isDraft && <BulkReview work={work} data={data} />}
      <PagedList
        query={list}
        page={work.page}
        onPage={work.turnTo}
        isNarrowed={kind !== '' || work.filter !== 'ALL'}
      >
        {(rows) => (
          <div className="panel review-rows">
            {rows.map((item) => (
              <ItemRow
                key={item.id}
                work={work}
                seen={{ item, version }}
                focus={focus}
                isDraft={isDraft}
                isHeld={preview.isPending}
              />
            ))}
          </div>
        )}
      </PagedList>
      {isDraft && <p className="soft">{t('importApplication.bulkHint')}</p>}
      <ErrorAlert error={preview.error} />
      <div className="actions">
        <GatedButton
          className="primary"
          isRunning={work.isWriting}
          disabledReason={missingStep()}
          onClick={() =>
            preview.mutate(
              serverWrite<VersionInput>(
                'POST',
                joinPaths(path, apiPath`/preview`),
                { version },
                'repeatable',
                { timeoutMs: LONG_REQUEST_TIMEOUT_MS, versionOf: path, changesNothing: true },
              ),
              // Ignores a late answer: the user may be editing an item again, which the preview doesn't include.
              {
                onSuccess: (answer, isLate) =>
                  isLate || work.showPreview(readAnswer(ApplicationPreview, answer)),
              },
            )
          }
        >
          {t('importApplication.preview')}
        </GatedButton>
      </div>
    </>
  );
}

/**
 * Returns the item that was reviewed last if its review has removed it from the filtered list. The list still shows
 * it, so that the user can continue from there.
 */
function useLastReviewed(work: ImportWork, items: readonly ApplicationItem[]): ApplicationItem | undefined {
  const { reviewed, shown } = work;
  const list = hashKey(shown.queryKey);
  const [last, setLast] = useState({ list, item: reviewed?.item });
  if (reviewed && (reviewed.item !== last.item || list !== last.list)) setLast({ list, item: reviewed.item });
  const item = last.list === list ? last.item : undefined;
  const isGone = item !== undefined && !reviewed && items.every(({ id }) => id !== item.id);
  const { data } = useQuery({ ...itemQuery(work, item), enabled: isGone });
  return isGone ? data?.item : undefined;
}

const chosenFilters = APPLICATION_FILTERS.filter((name) => name !== 'ALL');

function ItemFilter({ work }: { readonly work: ImportWork }) {
  const { t } = useTexts();
  const { kind, filter } = work;
  return (
    <div className="list-filter">
      <FilterSelect
        label={t('reference.objectType')}
        value={kind}
        onChange={(value) => work.showKind(APPLICATION_KINDS.find((known) => known === value) ?? '')}
        options={APPLICATION_KINDS.map((name) => ({ value: name, label: nameKind(name) }))}
      />
      <FilterSelect
        label={t('reference.status')}
        value={filter === 'ALL' ? '' : filter}
        onChange={(value) => work.showFilter(chosenFilters.find((known) => known === value) ?? 'ALL')}
        options={chosenFilters.map((name) => ({
          value: name,
          label: t(`importApplication.filters.${name}`),
        }))}
      />
    </div>
  );
}

/** The comment that is sent with every change, and a button that confirms all safe items. */
function BulkReview({ work, data }: Omit<Props, 'focus'>) {
  const { t } = useTexts();
  const { reason, reviewed } = work;
  const cache = useQueryClient();
  const write = useServerWrite('importApplication', {
    send: (sent, post) => confirmInSlices(cache, post, work, sent),
    onAnswer: reason.markUsed,
  });

  function confirmSafe() {
    work.dropPreview();
    const { safeKeys, application } = data;
    write.mutate(
      confirmItems(work, { version: application.version, ids: [...safeKeys], reason: reason.text }),
    );
  }

  function missingStep() {
    if (reviewed) return t('documents.finishFirst');
    return data.safeKeys.length === 0 ? t('importApplication.noSafe') : undefined;
  }

  return (
    <>
      <div className="decision-tools">
        <SharedReasonField reason={reason} label={t('topology.comment')} isDisabled={reviewed !== null} />
      </div>
      <div className="actions">
        <DecisionButton
          reason={reason}
          isRunning={work.isWriting}
          disabledReason={missingStep()}
          onClick={confirmSafe}
        >
          {t('importApplication.confirmSafe')}
        </DecisionButton>
      </div>
      <ErrorAlert error={write.error} />
    </>
  );
}
