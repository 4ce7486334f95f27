declare module 'react-native-version-check' {
  const VersionCheck: {
    needUpdate(options: {
      readonly provider: 'playStore';
      readonly packageName: string;
    }): Promise<{ readonly isNeeded: boolean } | undefined>;
  };
  export default VersionCheck;
}
