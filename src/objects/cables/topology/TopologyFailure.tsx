import { Link } from 'react-router';
import { ApiError } from '../../../core/api/ApiError.ts';
import { useErrorText } from '../../../core/ui/useErrorText.ts';
import { changeAddress } from '../../project/changes/changeAddress.ts';

interface Props {
  readonly projectId: string;
  readonly error: unknown;
}

/** Why a change can't be prepared. Where another one stands in its way, the words lead there. */
export function TopologyFailure({ projectId, error }: Props) {
  const errorText = useErrorText();
  if (!error) return null;
  const leadsToChange = error instanceof ApiError && error.code === 'TECHNICAL_CHANGE_EXISTS';
  return (
    <p role="alert">
      {leadsToChange ? <Link to={changeAddress(projectId)}>{errorText(error)}</Link> : errorText(error)}
    </p>
  );
}
