// not built yet: push notifications, and the links behind them.
export const ClevertapProvider = (): null => null;
