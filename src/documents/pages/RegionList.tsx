import { useQuery } from '@tanstack/react-query';
import { Link } from 'react-router';
import type { SourceRegion } from '../../core/contracts/sourceRegions.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { joinKind } from '../../core/display/joinKind.ts';
import { nameNote } from '../../core/display/nameNote.ts';
import { shortenUuid } from '../../core/display/shortenUuid.ts';
import type { PrintedText } from '../../core/pdf/printedText.ts';
import { type ListQuery, PagedList } from '../../core/ui/PagedList.tsx';
import { chosenObjectQuery } from '../../editing/pickers/chosenObjectQuery.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { isNameless } from './isNameless.ts';

interface Props {
  readonly projectId: string;
  readonly documentId: string;
  readonly query: ListQuery<SourceRegion>;
  readonly page: number;
  readonly onPage: (page: number) => void;
  /** Returns the text printed in a part of the current page. Undefined until the page has been drawn. */
  readonly textIn: PrintedText | undefined;
  readonly focusedId: string | undefined;
  readonly isAdmin: boolean;
  readonly onOpen: (region: SourceRegion) => void;
}

/** Lists the regions of the current page. */
export function RegionList(props: Props) {
  const { projectId, documentId, query, page, onPage, textIn, focusedId, isAdmin, onOpen } = props;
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
                  <RegionName projectId={projectId} region={region} textIn={textIn} />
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

interface NameProps extends Pick<Props, 'projectId' | 'textIn'> {
  readonly region: SourceRegion;
}

/**
 * Names a region after the object that it documents, or else by the user's description or the text printed there.
 */
function RegionName({ projectId, region, textIn }: NameProps) {
  const { t } = useTexts();
  const { id, pageNumber, note, selectionType, origin } = region;
  const words = note ? nameNote(note) : t(`documents.selectionTypes.${selectionType}`);
  if (origin) return <OriginName projectId={projectId} origin={origin} words={words} />;
  const name = (isNameless(region) && textIn?.(region)) || words;
  return (
    <>
      <b>{name}</b>
      <small>
        {name === words ? t('documents.regionOnPage', { page: pageNumber, id: id.slice(0, 8) }) : words}
      </small>
    </>
  );
}

interface OriginProps {
  readonly projectId: string;
  readonly origin: NonNullable<SourceRegion['origin']>;
  readonly words: string;
}

function OriginName({ projectId, origin: { objectType, objectId }, words }: OriginProps) {
  const { tFirst } = useTexts();
  const { data, isPending } = useQuery(chosenObjectQuery(projectId, objectType, objectId));
  const kind = tFirst([`editing.objects.${objectType}`]) ?? objectType;
  const name = isPending ? kind : cleanLabel(data?.selected?.label, shortenUuid(objectId).primary);
  return (
    <>
      <b>{name}</b>
      {/* The kind is only shown if the name doesn't begin with it. */}
      <small>{joinKind(kind, name) === name ? words : `${kind} · ${words}`}</small>
    </>
  );
}
