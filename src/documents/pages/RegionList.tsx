import { useQuery } from '@tanstack/react-query';
import { Link } from 'react-router';
import type { SourceRegion } from '../../core/contracts/sourceRegions.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { shortenUuid } from '../../core/display/shortenUuid.ts';
import { type ListQuery, PagedList } from '../../core/ui/PagedList.tsx';
import { chosenObjectQuery } from '../../editing/chosenObjectQuery.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { nameNote } from '../recognition/nameReason.ts';

interface Props {
  readonly projectId: string;
  readonly documentId: string;
  readonly query: ListQuery<SourceRegion>;
  readonly page: number;
  readonly onPage: (page: number) => void;
  readonly focusedId: string | undefined;
  readonly isAdmin: boolean;
  readonly onOpen: (region: SourceRegion) => void;
}

/** What is marked on the page in sight. */
export function RegionList(props: Props) {
  const { projectId, documentId, query, page, onPage, focusedId, isAdmin, onOpen } = props;
  const { t } = useTexts();
  return (
    <section className="panel">
      <h2>{t('documents.regions')}</h2>
      <PagedList query={query} page={page} onPage={onPage} empty={<p className="soft">{t('ui339.empty')}</p>}>
        {(regions) => (
          <ul className="rows region-rows">
            {regions.map((region) => (
              <li key={region.id}>
                <button
                  type="button"
                  aria-current={region.id === focusedId || undefined}
                  onClick={() => onOpen(region)}
                >
                  <RegionName region={region} />
                  {region.origin && <OriginName projectId={projectId} origin={region.origin} />}
                </button>
                {isAdmin && region.entry && (
                  <Link
                    to={`/projects/${projectId}/documents/${documentId}?tab=draft&entry=${region.entry.id}`}
                  >
                    {t('documents.openEntry')}
                  </Link>
                )}
              </li>
            ))}
          </ul>
        )}
      </PagedList>
    </section>
  );
}

function RegionName({ region }: { readonly region: SourceRegion }) {
  const { t } = useTexts();
  const { id, pageNumber, note, selectionType } = region;
  const words = note && nameNote(note);
  return (
    <>
      <b>{words || t(`documents.selectionTypes.${selectionType}`)}</b>
      <small>{t('documents.regionOnPage', { page: pageNumber, id: id.slice(0, 8) })}</small>
    </>
  );
}

interface OriginProps {
  readonly projectId: string;
  readonly origin: NonNullable<SourceRegion['origin']>;
}

/** The object that a region documents. */
function OriginName({ projectId, origin: { objectType, objectId } }: OriginProps) {
  const { tFirst } = useTexts();
  const { data, isPending } = useQuery(chosenObjectQuery(projectId, objectType, objectId));
  const kind = tFirst([`editing.objects.${objectType}`]) ?? objectType;
  if (isPending) return <small>{kind}</small>;
  const name = cleanLabel(data?.selected?.label, shortenUuid(objectId).primary);
  return <small>{[kind, name].join(' · ')}</small>;
}
