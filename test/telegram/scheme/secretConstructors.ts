/**
 * What the two programs of a secret chat say to each other: Telegram's servers only see it encrypted, so their own scheme
 * has none of it. Each line has the number, the type and the fields.
 */
export const secretConstructors = {
  decryptedMessageLayer:
    "1be31789 DecryptedMessageLayer random_bytes:bytes layer:int in_seq_no:int out_seq_no:int message:DecryptedMessage",
  decryptedMessage:
    "91cc4674 DecryptedMessage flags:# no_webpage:flags.1?true silent:flags.5?true random_id:long ttl:int message:string media:flags.9?DecryptedMessageMedia entities:flags.7?Vector<MessageEntity> via_bot_name:flags.11?string reply_to_random_id:flags.3?long grouped_id:flags.17?long",
  decryptedMessageService: "73164160 DecryptedMessage random_id:long action:DecryptedMessageAction",
  decryptedMessageActionSetMessageTTL: "a1733aec DecryptedMessageAction ttl_seconds:int",
  decryptedMessageActionReadMessages: "0c4f40be DecryptedMessageAction random_ids:Vector<long>",
  decryptedMessageActionDeleteMessages: "65614304 DecryptedMessageAction random_ids:Vector<long>",
  decryptedMessageActionScreenshotMessages: "8ac1f475 DecryptedMessageAction random_ids:Vector<long>",
  decryptedMessageActionFlushHistory: "6719e45c DecryptedMessageAction",
  decryptedMessageActionResend: "511110b0 DecryptedMessageAction start_seq_no:int end_seq_no:int",
  decryptedMessageActionNotifyLayer: "f3048883 DecryptedMessageAction layer:int",
  decryptedMessageActionRequestKey: "f3c9611b DecryptedMessageAction exchange_id:long g_a:bytes",
  decryptedMessageActionAcceptKey:
    "6fe1735b DecryptedMessageAction exchange_id:long g_b:bytes key_fingerprint:long",
  decryptedMessageActionAbortKey: "dd05ec6b DecryptedMessageAction exchange_id:long",
  decryptedMessageActionCommitKey: "ec2e0b9b DecryptedMessageAction exchange_id:long key_fingerprint:long",
  decryptedMessageActionNoop: "a82fdd63 DecryptedMessageAction",
  decryptedMessageMediaEmpty: "089f5c4a DecryptedMessageMedia",
  decryptedMessageMediaPhoto:
    "f1fa8d78 DecryptedMessageMedia thumb:bytes thumb_w:int thumb_h:int w:int h:int size:int key:bytes iv:bytes caption:string",
  decryptedMessageMediaVideo:
    "970c8c0e DecryptedMessageMedia thumb:bytes thumb_w:int thumb_h:int duration:int mime_type:string w:int h:int size:int key:bytes iv:bytes caption:string",
  decryptedMessageMediaDocument:
    "7afe8ae2 DecryptedMessageMedia thumb:bytes thumb_w:int thumb_h:int mime_type:string size:int key:bytes iv:bytes attributes:Vector<DocumentAttribute> caption:string",
  // The same for more than 2 GB.
  decryptedMessageMediaDocument143:
    "6abd9782 DecryptedMessageMedia thumb:bytes thumb_w:int thumb_h:int mime_type:string size:long key:bytes iv:bytes attributes:Vector<DocumentAttribute> caption:string",
  decryptedMessageMediaGeoPoint: "35480a59 DecryptedMessageMedia lat:double long:double",
  decryptedMessageMediaVenue:
    "8a0df56f DecryptedMessageMedia lat:double long:double title:string address:string provider:string venue_id:string",
  decryptedMessageMediaContact:
    "588a0a97 DecryptedMessageMedia phone_number:string first_name:string last_name:string user_id:int",
  decryptedMessageMediaWebPage: "e50511d8 DecryptedMessageMedia url:string",
  // Files are described as the servers did it long ago.
  documentAttributeVideo66:
    "0ef02ce6 DocumentAttribute flags:# round_message:flags.0?true duration:int w:int h:int",
  documentAttributeSticker45: "3a556302 DocumentAttribute alt:string stickerset:InputStickerSet",
} as const;
