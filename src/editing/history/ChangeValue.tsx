import {
  ConstructionStatus,
  KvzChecklistCode,
  KvzIssueCode,
  MuffeChecklistCode,
  ProjectStatus,
} from '../../core/contracts/enumerations.ts';
import { ErrorReportStatus } from '../../core/contracts/errorReports.ts';
import { formatReading } from '../../core/display/decimals.ts';
import { shortenUuid } from '../../core/display/shortenUuid.ts';
import { translate } from '../../translations/translate.ts';
import { useTexts } from '../../translations/useTexts.ts';
import './history.css';

interface Props {
  readonly value: unknown;
  /** What it is the value of; empty at the top. */
  readonly field?: string;
}

/** Any value of a history entry, as people read it: codes by their texts, records by their members, never an id. */
export function ChangeValue({ value, field = '' }: Props) {
  const { t, tFirst, locale } = useTexts();
  if (value === null) return t('notSpecified');
  if (typeof value === 'boolean') return t(value ? 'yes' : 'no');
  if (typeof value === 'number') return formatReading(value, locale);
  if (typeof value === 'string') return nameCode(value, field);
  if (typeof value !== 'object') return null;
  // A change can be about hundreds of tubes, of which nobody reads the ids.
  if (Array.isArray(value) && value.length > 0 && value.every(isRecordId)) return value.length;
  const members = Object.entries(value).filter(([name]) => !name.endsWith('Id'));
  return (
    <dl className="change-values">
      {members.map(([name, member]) => (
        <div key={name}>
          <dt>
            {Array.isArray(value)
              ? Number(name) + 1
              : (tFirst([`auditFields.${name}`]) ?? t('changeDetails'))}
          </dt>
          <dd>
            <ChangeValue value={member} field={name} />
          </dd>
        </div>
      ))}
    </dl>
  );
}

function nameCode(text: string, field: string): string {
  const muffeItem = MuffeChecklistCode.safeParse(text);
  if (field === 'code' && muffeItem.success) return translate(`network.checklist.${muffeItem.data}`);
  const kvzItem = KvzChecklistCode.safeParse(text);
  if (kvzItem.success) return translate(`checklist.${kvzItem.data}`);
  const status = ConstructionStatus.or(ProjectStatus).safeParse(text);
  if (status.success) return translate(`statuses.${status.data}`);
  const issue = KvzIssueCode.safeParse(text);
  if (issue.success) return translate(`issueCodes.${issue.data}`);
  const review = ErrorReportStatus.safeParse(text);
  if (field === 'status' && review.success) return translate(`stage322.reportStatus.${review.data}`);
  return shortenUuid(text).primary;
}

function isRecordId(value: unknown): boolean {
  return typeof value === 'string' && shortenUuid(value).isShortened;
}
