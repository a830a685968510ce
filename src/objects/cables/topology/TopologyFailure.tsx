import { Link } from 'react-router';
import { ApiError } from '../../../core/api/ApiError.ts';
import { useErrorText } from '../../../core/ui/useErrorText.ts';
import { useTexts } from '../../../translations/useTexts.ts';
import { changeAddress } from '../../project/changes/changeAddress.ts';

interface Props {
  readonly projectId: string;
  readonly error: unknown;
}

/** Shows why a change can't be prepared. If an earlier change is in the way, links to it. */
export function TopologyFailure({ projectId, error }: Props) {
  const { t } = useTexts();
  const errorText = useErrorText();
  if (!error) return null;
  const leadsToChange = error instanceof ApiError && error.code === 'TECHNICAL_CHANGE_EXISTS';
  return (
    <p role="alert">
      {errorText(error)}{' '}
      {leadsToChange && <Link to={changeAddress(projectId)}>{t('stage322.openChange')}</Link>}
    </p>
  );
}
