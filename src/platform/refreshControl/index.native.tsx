import { RefreshControl as Native } from 'react-native';
import type { RefreshControlView } from './types';

// The scroll view itself is handed over as a child, with its style.
export const RefreshControl: RefreshControlView = (props) => <Native {...props} />;
