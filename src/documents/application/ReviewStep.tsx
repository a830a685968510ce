import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type { VersionInput } from '../../core/contracts/fields.ts';
import {
  APPLICATION_FILTERS,
  APPLICATION_KINDS,
  type ApplicationItemsInput,
  ApplicationPreview,
  type ImportApplication,
} from '../../core/contracts/importApplication.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { PagedList } from '../../core/ui/PagedList.tsx';
import { useServerWrite } from '../../editing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import type { DocumentFocus } from '../workspace/useDocumentFocus.ts';
import { changeInSlices } from './changeItems.ts';
import { nameKind } from './describeValues.ts';
import { headingId, ItemCard, sourceRegion } from './ItemCard.tsx';
import { ItemReview } from './ItemReview.tsx';
import { isShownIn } from './importSteps.ts';
import type { ImportWork } from './useImportWork.ts';

interface Props {
  readonly work: ImportWork;
  readonly data: ImportApplication;
  readonly focus: DocumentFocus;
}

/** What is proposed, to be corrected, confirmed and selected. */
export function ReviewStep({ work, data, focus }: Props) {
  const { t } = useTexts();
  const { path, step, kind, filter, reason, reviewed, isBusy } = work;
  const { application, safeKeys, stale } = data;
  const { version, status } = application;
  const isDraft = status === 'DRAFT';
  const hasReason = reason.trim().length >= 3;
  const confirm = useServerWrite('importApplication', { send: changeInSlices });
  const preview = useServerWrite('importApplication');

  function confirmSafe() {
    work.dropPreview();
    confirm.mutate(
      serverWrite<ApplicationItemsInput>('PATCH', joinPaths(path, apiPath`/items`), {
        version,
        ids: safeKeys,
        reason,
        selected: true,
        confirmed: true,
      }),
    );
  }

  function closeReview() {
    // Back to where the form was opened from.
    if (reviewed) document.getElementById(headingId(reviewed.item))?.focus();
    work.review(null);
  }

  return (
    <>
      <div className="list-filter">
        <label>
          {t('reference.objectType')}
          <select
            value={kind}
            disabled={reviewed !== null}
            onChange={({ target }) =>
              work.showKind(APPLICATION_KINDS.find((known) => known === target.value) ?? '')
            }
          >
            <option value="">{t('stage322.all')}</option>
            {APPLICATION_KINDS.map((name) => (
              <option key={name} value={name}>
                {nameKind(name)}
              </option>
            ))}
          </select>
        </label>
        <label>
          {t('reference.status')}
          <select
            value={filter}
            disabled={reviewed !== null}
            onChange={({ target }) =>
              work.showFilter(APPLICATION_FILTERS.find((known) => known === target.value) ?? 'ALL')
            }
          >
            {APPLICATION_FILTERS.map((name) => (
              <option key={name} value={name}>
                {t(`importApplication.filters.${name}`)}
              </option>
            ))}
          </select>
        </label>
      </div>
      {reviewed && (
        <ItemReview
          key={reviewed.item.id}
          projectId={work.projectId}
          path={path}
          opened={reviewed}
          names={work.names}
          onLabel={work.rememberName}
          reason={reason}
          onSaved={(typed) => {
            work.setReason(typed);
            work.dropPreview();
            closeReview();
          }}
          onClose={closeReview}
        />
      )}
      {isDraft && !reviewed && (
        <div className="bulk-review">
          <label>
            {t('topology.comment')}
            <textarea
              value={reason}
              rows={2}
              maxLength={4000}
              onChange={({ target }) => work.setReason(target.value)}
            />
            <small>{t('importApplication.bulkHint')}</small>
          </label>
          <button
            type="button"
            disabled={isBusy || !hasReason || safeKeys.length === 0}
            onClick={confirmSafe}
          >
            {t('importApplication.confirmSafe')}
          </button>
          <ErrorAlert error={confirm.error} />
        </div>
      )}
      <PagedList query={work.query} page={work.page} onPage={(page) => !reviewed && work.turnTo(page)}>
        {() => (
          <div className="panel import-items">
            {data.items
              .filter((item) => isShownIn(step, kind, item))
              .map((item) => (
                <ItemCard
                  key={item.id}
                  path={path}
                  seen={{ item, version }}
                  names={work.names}
                  focus={focus}
                  reason={reason}
                  canSelect={isDraft && !isBusy && hasReason}
                  canReview={isDraft && !isBusy}
                  onSelect={work.dropPreview}
                  onReview={() => {
                    work.review({ item, version });
                    focus.focus(sourceRegion(item) ?? null);
                  }}
                />
              ))}
          </div>
        )}
      </PagedList>
      <ErrorAlert error={preview.error} />
      <button
        type="button"
        className="primary"
        disabled={isBusy || !isDraft || stale}
        onClick={() =>
          preview.mutate(serverWrite<VersionInput>('POST', joinPaths(path, apiPath`/preview`), { version }), {
            onSuccess: (answer) => work.showPreview(ApplicationPreview.parse(answer)),
          })
        }
      >
        {t('importApplication.preview')}
      </button>
    </>
  );
}
