import { Pencil } from 'lucide-react';
import type { QualityReport, ReferenceRecord } from '../../core/contracts/referenceData.ts';
import { formatDateTime } from '../../core/display/formatDateTime.ts';
import { IconButton } from '../../core/ui/IconButton.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import type { PlacedRectangle } from '../viewer/PageRegion.ts';
import { ShowSourceButton } from '../workspace/ShowSourceButton.tsx';
import { formatSourceValue } from '../workspace/sourceFields.ts';

interface RecordProps {
  readonly record: ReferenceRecord;
  readonly canEdit: boolean;
  readonly onEdit: () => void;
  readonly onSource: (region: PlacedRectangle) => void;
}

/** An item of the reference data, as recorded by a user. */
export function ReferenceRow({ record, canEdit, onEdit, onSource }: RecordProps) {
  const { t, tFirst, locale } = useTexts();
  const { designation, objectType, status, rawValue, note, code, reason, correction, region } = record;
  const { author, updatedAt, version } = record;
  const kind = code
    ? t(`reference.codes.${code}`)
    : t(`reference.types.${objectType ?? 'PhysicalConnection'}`);
  return (
    <li>
      <div className="reference-row">
        <div className="heading">
          <h2>{designation || kind}</h2>
          <span className="badge">{tFirst([`reference.states.${status}`]) ?? status}</span>
          <IconButton icon={Pencil} label={t('reference.edit')} disabled={!canEdit} onPress={onEdit} />
        </div>
        {designation && !designation.startsWith(kind) && <p>{kind}</p>}
        {[rawValue, note, reason, correction].filter(Boolean).map((text) => (
          <p key={text} className="written">
            {text}
          </p>
        ))}
        <FieldList values={record.normalized ?? {}} />
        <div className="record-row">
          {author && (
            <small className="grow">
              {[author.name, formatDateTime(updatedAt, locale), t('reference.version', { version })].join(
                ' · ',
              )}
            </small>
          )}
          <ShowSourceButton pageNumber={region.pageNumber} onClick={() => onSource(region)} />
        </div>
      </div>
    </li>
  );
}

interface ItemProps {
  readonly item: QualityReport['items'][number];
  readonly onSource: (region: PlacedRectangle) => void;
}

/** Compares a result of the analysis with the reference data. One of the two can be missing. */
export function QualityRow({ item, onSource }: ItemProps) {
  const { t } = useTexts();
  const { kind, objectType, reference, candidate } = item;
  const region = reference?.region ?? candidate?.region;
  return (
    <li>
      <div className="reference-row">
        <div className="heading">
          <h2>{t(`reference.types.${objectType}`)}</h2>
          <span className={`badge ${kind === 'MATCH' ? 'completed' : 'needs_review'}`}>
            {t(`reference.states.${kind}`)}
          </span>
        </div>
        <div className="record-row">
          <div className="grow">
            <FieldList
              values={reference?.normalized ?? candidate?.normalized ?? {}}
              found={kind === 'CONFLICT' ? candidate?.normalized : undefined}
            />
          </div>
          {region && <ShowSourceButton pageNumber={region.pageNumber} onClick={() => onSource(region)} />}
        </div>
      </div>
    </li>
  );
}

interface FieldListProps {
  readonly values: Readonly<Record<string, unknown>>;
  /** The values that the analysis has found instead. */
  readonly found?: Readonly<Record<string, unknown>> | undefined;
}

function FieldList({ values, found }: FieldListProps) {
  const { t, tFirst, locale } = useTexts();
  const fields = Object.entries(values);
  if (fields.length === 0) return null;
  return (
    <dl className="read-fields">
      {fields.map(([field, value]) => (
        <div key={field}>
          <dt>{tFirst([`reference.fields.${field}`]) ?? field}</dt>
          <dd>
            {formatSourceValue(field, value, locale)}
            {found && (
              <small>
                {t('reference.observed')}: {formatSourceValue(field, found[field], locale)}
              </small>
            )}
          </dd>
        </div>
      ))}
    </dl>
  );
}
